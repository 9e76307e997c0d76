#include "online/lobby/MultiplayerWindowServerItem.h"

#include "core/Format.h"
#include "core/ShownName.h"
#include "menu/MapTile.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"

namespace game::TarnwickOnline {

void MultiplayerWindowServerItem::Set(const ServerRoomInfo& room) {
    const bool isNew = room.Name != _info.Name || room.MapName != _info.MapName || room.Mode != _info.Mode;
    _info = room;
    _players->SetText(Format("{0}/{1}", room.CurrentUsersCount, room.MaxUsersCount));
    _lock->SetActive(room.IsPrivate || !room.Password.empty());
    if (!isNew) return;
    const MapInfoPreset map = Configuration::Data().GetMapInfo(room.MapName);
    _preview->sprite = MapPicture(map.Id);
    _preview->SetEnabled(bool(_preview->sprite));
    _name->SetText(ShownRoomName(room.Name, map.Name));
    _gameMode->SetText(LabelOf(room.Mode));
    _mapName->SetText(map.Name);
}

void MultiplayerWindowServerItem::Select() {
    const ServerRoomInfo room = _info;
    MultiplayerWindow::Instance()->_modules.Servers->SelectServer(room);
    MultiplayerWindow::Log(room.Name);
}

}  // namespace game::TarnwickOnline
