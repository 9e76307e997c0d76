#include "online/lobby/MultiplayerLobbyPublicRoomItemView.h"

#include <algorithm>

#include "boot/MapButton_DownloadingUI.h"
#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "core/ShownName.h"
#include "core/Trimmed.h"
#include "engine/base/Log.h"
#include "menu/MapTile.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyPublicRoomItemView::Set(const MultiplayerLobbyPublicRoomInfo& room, JoinAction onJoin) {
    const bool isNew = room.MapId != _roomInfo.MapId || _roomNameLabel->GetText().empty();
    _roomInfo = room;
    _onJoin = std::move(onJoin);
    _playerCountLabel->SetText(std::to_string(std::max(room.PlayerCount, 0)));
    const MapInfoPreset map = IsBlank(room.MapId) ? MapInfoPreset() : Configuration::Data().GetMapInfo(room.MapId);
    const std::string names[] = {room.DisplayName, map.Name, room.MapId, room.RoomName};
    const auto shown = std::ranges::find_if_not(names, IsBlank);
    _roomNameLabel->SetText(shown == std::end(names) ? "" : ShownRoomName(*shown, map.Name));
    if (!isNew) return;
    gameObject.name = IsBlank(room.MapId) ? "PublicMap" : "PublicMap_" + room.MapId;
    _mapImage->overrideSprite = MapPicture(map.Id);
    _mapImage->SetEnabled(bool(_mapImage->Shown()));
    if (auto* badge = GetComponentInChildren<MapButton_DownloadingUI>(true)) badge->CheckMapStatus(false);
}

void MultiplayerLobbyPublicRoomItemView::OnJoinButtonClicked() {
    ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
    Log::Info(
        Format("[MultLobby] MultiplayerLobbyPublicRoomItemView OnJoinButtonClicked(), mapId:{0}, _needToDownload: "
               "{1}, IsDownloading: {2}",
               _roomInfo.MapId, _needToDownload, loader && loader->IsDownloading));
    if (_needToDownload) return loader->StartDownloading();
    const MultiplayerLobbyPublicRoomInfo room = _roomInfo;
    if (const auto join = _onJoin) join(room);
}

}  // namespace game::TarnwickOnline
