#pragma once

#include <functional>

#include "boot/IMapButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

// Colours of the maps in the row.
struct MultiplayerLobbyMapSelectionVisualConfig {
    bool _selectedMapPreviewBorderEnabled = true, _unselectedMapPreviewBorderEnabled = false;
    Color _selectedInnerBorderColor{1, 1, 1}, _unselectedInnerBorderColor{0, 0, 0};
    Color _selectedTextColor{1, 0.6745098f, 0.043137256f}, _unselectedTextColor{0, 0, 0};
    Color _selectedIconColor{1, 1, 1};
};

// A map in the row from which the host of a lobby chooses.
class MultiplayerLobbyMapSelectionItemView : public Component, public IMapButton {
public:
    enum class VisualState { Normal, Selected, Disabled };

    Ref<Button> _button;
    Ref<Image> _borderImage;           // around the whole item, shown while the map is selected
    Ref<Image> _selectionBorderImage;  // around the picture
    Ref<Image> _previewImage;
    Ref<GameObject> _previewEffect;  // covers the picture on devices that cannot choose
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
