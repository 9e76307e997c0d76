#include "player/SprayPaintColorPicker.h"

#include "engine/data/Preferences.h"
#include "player/LocalPlayer.h"
#include "weapons/SurfaceDrawing.h"

namespace game {

void SprayPaintColorPicker::Wake() {
    if (*instance) return Destroy(this);
    *instance = Ref(this);
    SetColor(LoadSelectedColor());
}

void SprayPaintColorPicker::Start() {
    if (_colorPickerButton) _colorPickerButton->OnClick.Add(*this, &SprayPaintColorPicker::TogglePanel);
    if (_closeButton) _closeButton->OnClick.Add(*this, &SprayPaintColorPicker::ClosePanel);
    if (_resetColorButton) _resetColorButton->OnClick.Add(*this, &SprayPaintColorPicker::Reset);
    LocalPlayer::OnToolChanged->Add(*this, &SprayPaintColorPicker::FollowTool);
    if (_colorPicker) _colorPicker->OnColorChanged.Add(*this, &SprayPaintColorPicker::SaveSelectedColor);
}

Color SprayPaintColorPicker::LoadSelectedColor() const {
    return FromHtml(Preferences().GetText(SavedColorKey, "default")).value_or(_defaultColor);
}

void SprayPaintColorPicker::SaveSelectedColor(Color color) {
    Preferences().SetText(SavedColorKey, ToHtml(color));
    Preferences().Save();
}

void SprayPaintColorPicker::SetColor(Color color) {
    if (_colorPicker) _colorPicker->SetColor(color);
    SaveSelectedColor(color);
}

void SprayPaintColorPicker::TogglePanel() {
    if (_colorPickerObject) _colorPickerObject->SetActive(!_colorPickerObject->ActiveSelf());
}

void SprayPaintColorPicker::ClosePanel() {
    if (_colorPickerObject) _colorPickerObject->SetActive(false);
}

void SprayPaintColorPicker::FollowTool(HandTool tool) { tool == HandTool::SprayPaint ? ShowButton() : Hide(); }

void SprayPaintColorPicker::ShowButton() {
    if (_colorPickerButton) _colorPickerButton->gameObject.SetActive(true);
}

void SprayPaintColorPicker::Hide() {
    if (_colorPickerButton) _colorPickerButton->gameObject.SetActive(false);
    ClosePanel();
}

}  // namespace game
