#include "online/lobby/MultiplayerLobbyMapSelectionItemView.h"

#include <cctype>

#include "boot/MapButton_DownloadingUI.h"
#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "engine/base/Log.h"
#include "menu/MapTile.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyMapSelectionItemView::Bind(const MapInfoPreset& map, std::function<void()> onClick) {
    mapId = map.Id;
    _onClick = std::move(onClick);
    _previewImage->sprite = MapPicture(map.Id);
    _previewImage->SetEnabled(bool(_previewImage->sprite));
    std::string title = map.Name;
    for (char& letter : title) letter = char(std::toupper(uint8_t(letter)));
    _titleText->SetText(title);
    if (auto* badge = GetComponentInChildren<MapButton_DownloadingUI>(true)) badge->CheckMapStatus(false);
}

void MultiplayerLobbyMapSelectionItemView::ApplyState(VisualState state, bool isInteractable) {
    const bool isSelected = state == VisualState::Selected;
    const auto& config = _visualConfig;
    _borderImage->SetEnabled(isSelected ? config._selectedMapPreviewBorderEnabled
                                        : config._unselectedMapPreviewBorderEnabled);
    _selectionBorderImage->color = isSelected ? config._selectedInnerBorderColor : config._unselectedInnerBorderColor;
    _titleText->color = isSelected ? config._selectedTextColor : config._unselectedTextColor;
    _titleText->outline = isSelected ? 1.2f : 0;
    _previewImage->color = config._selectedIconColor;
    _previewEffect->SetActive(state == VisualState::Disabled);
    _button->SetInteractable(isInteractable);
}

void MultiplayerLobbyMapSelectionItemView::OnClick() {
    Log::Info(
        Format("[MultLobby] MultiplayerLobbyMapSelectionItemView OnClick(), mapId:{0}, _needToDownloadBundle: {1}",
               mapId, _needToDownload));
    if (_needToDownload)
        ScenesBundlesLoader::Instance()->StartDownloading();
    else if (const auto select = _onClick)
        select();
}

}  // namespace game::TarnwickOnline
