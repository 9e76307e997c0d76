/*
 * Keeps the chosen colour in a file between runs. Wake puts the saved colour, or the edition's
 * default, into the picker, and OnDisable writes back what the picker holds.
 */
#include "core/menu/SettingsColor.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "player/iOSManager.h"

namespace game {

namespace {
Files::Path SavePath() { return Files::Root() / "ColorSettings"; }
}  // namespace

// A file that is absent or cannot be read as a ColorSave gives no colour, so Wake falls back to
// the default.
std::optional<Color> SettingsColor::Saved() {
    const auto text = Files::Read(SavePath());
    const auto save = text ? PlainJson::Read<ColorSave>(*text) : std::nullopt;
    return save ? std::optional(save->color) : std::nullopt;
}

Color SettingsColor::EditionColor() const { return iOSManager::IsIOS() ? defaultColorIos : defaultColorAndroid; }

void SettingsColor::Wake() {
    if (colorPicker) colorPicker->SetColor(Saved().value_or(EditionColor()));
}

void SettingsColor::ResetButtonClick() {
    // Changes the picker alone; the file follows in OnDisable.
    if (colorPicker) colorPicker->SetColor(EditionColor());
}

void SettingsColor::OnDisable() {
    if (!colorPicker) return;
    Log::Info("SaveColor");
    if (!Files::Write(SavePath(), PlainJson::Write(ColorSave{colorPicker->GetColor()})))
        Log::Error("The colour of the beam could not be stored");
}

}  // namespace game
