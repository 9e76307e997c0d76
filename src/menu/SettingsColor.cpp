#include "menu/SettingsColor.h"

#include "core/RecordFile.h"
#include "engine/base/Log.h"

namespace game {

static Files::Path SavePath() { return Files::Root() / "ColorSettings"; }

std::optional<Color> SettingsColor::Saved() {
    const auto save = RecordFile::Load<ColorSave>(SavePath());
    return save && save->color != usualColor ? std::optional(save->color) : std::nullopt;
}

void SettingsColor::Wake() {
    if (!colorPicker) return;
    const auto saved = RecordFile::Load<ColorSave>(SavePath());
    colorPicker->SetColor(saved ? saved->color : usualColor);
    if (!saved && Files::Exists(SavePath())) unknown = colorPicker->GetColor();
}

void SettingsColor::ResetButtonClick() {
    if (colorPicker) colorPicker->SetColor(usualColor);
}

void SettingsColor::OnDisable() {
    if (!colorPicker || colorPicker->GetColor() == unknown) return;
    Log::Info("SaveColor");
    RecordFile::Save(SavePath(), ColorSave{colorPicker->GetColor()});
}

}  // namespace game
