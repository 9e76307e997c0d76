#include "menu/SettingsColor.h"

#include "core/RecordFile.h"
#include "core/iOSManager.h"
#include "engine/base/Log.h"

namespace game {

static Files::Path SavePath() { return Files::Root() / "ColorSettings"; }

std::optional<Color> SettingsColor::Saved() {
    const auto save = RecordFile::Load<ColorSave>(SavePath());
    return save ? std::optional(save->color) : std::nullopt;
}

Color SettingsColor::EditionColor() const { return iOSManager::IsIOS() ? defaultColorIos : defaultColorAndroid; }

void SettingsColor::Wake() {
    if (!colorPicker) return;
    const auto saved = Saved();
    colorPicker->SetColor(saved.value_or(EditionColor()));
    if (!saved && Files::Exists(SavePath())) unknown = colorPicker->GetColor();
}

void SettingsColor::ResetButtonClick() {
    if (colorPicker) colorPicker->SetColor(EditionColor());
}

void SettingsColor::OnDisable() {
    if (!colorPicker || colorPicker->GetColor() == unknown) return;
    Log::Info("SaveColor");
    RecordFile::Save(SavePath(), ColorSave{colorPicker->GetColor()});
}

}  // namespace game
