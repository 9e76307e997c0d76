#pragma once

#include <functional>

#include "boot/IMapButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

// The colours of the row of maps.
struct MultiplayerLobbyMapSelectionVisualConfig {
    bool _selectedMapPreviewBorderEnabled = true, _unselectedMapPreviewBorderEnabled = false;
    Color _selectedInnerBorderColor{1, 1, 1}, _unselectedInnerBorderColor{0, 0, 0};
    Color _selectedTextColor{1, 0.6745098f, 0.043137256f}, _unselectedTextColor{0, 0, 0};
    Color _selectedIconColor{1, 1, 1};
};

// A map in the row of a lobby.
class MultiplayerLobbyMapSelectionItemView : public Component, public IMapButton {
public:
    enum class VisualState { Normal, Selected, Disabled };

    Ref<Button> _button;
    Ref<Image> _borderImage;           // round all of it, while it is chosen
    Ref<Image> _selectionBorderImage;  // round the picture
    Ref<Image> _previewImage;
    Ref<GameObject> _previewEffect;  // over the picture, for those who cannot choose
    Ref<Text> _titleText;
    MultiplayerLobbyMapSelectionVisualConfig _visualConfig;

    void Bind(const MapInfoPreset& map, std::function<void()> onClick);
    void ApplyState(VisualState state, bool isInteractable);
    void OnClick();

    std::string MapId() const override { return mapId; }
    bool NeedToDownload() const override { return _needToDownload; }
    void SetNeedToDownload(bool value) override { _needToDownload = value; }

    void Wake() override { _button->OnClick.Add(*this, &MultiplayerLobbyMapSelectionItemView::OnClick); }

private:
    std::string mapId;
    std::function<void()> _onClick;
    bool _needToDownload = false;
};

}  // namespace game::TarnwickOnline
