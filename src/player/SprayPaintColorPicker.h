#pragma once

#include "engine/base/Static.h"
#include "engine/ui/Button.h"
#include "menu/ColorPicker.h"
#include "weapons/HandTool.h"

namespace game {

// Chooses the colour of the spray can, and remembers it. Its button shows while the player holds the can.
class SprayPaintColorPicker : public Component {
public:
    static constexpr const char* SavedColorKey = "SprayPaintColor";

    Ref<ColorPicker> _colorPicker;
    Ref<GameObject> _colorPickerObject;  // the panel
    Ref<Button> _colorPickerButton, _resetColorButton, _closeButton;
    Color _defaultColor = Color::Red;

    static SprayPaintColorPicker* Instance() { return instance->Get(); }

    Color CurrentColor() const { return _colorPicker ? _colorPicker->GetColor() : _defaultColor; }
    void SetColor(Color color);
    void ShowButton();
    void Hide();  // closes the panel too

    void Wake() override;
    void Start() override;

private:
    Color LoadSelectedColor() const;
    void SaveSelectedColor(Color color);
    void FollowTool(HandTool tool);
    void TogglePanel();
    void ClosePanel();
    void Reset() { SetColor(_defaultColor); }

    static inline Static<Ref<SprayPaintColorPicker>> instance;
};

}  // namespace game
