#include "player/UiSettings.h"

#include <algorithm>
#include <sstream>

#include "core/RecordFile.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"

namespace game {

// Preference with the size of the screen when the file was saved.
static constexpr const char* screenKey = "UiSettingsScreen";

static Files::Path SavePath() { return Files::Root() / "UiSettings"; }

std::optional<UiSettings> UiSettings::Load() {
    auto settings = RecordFile::Load<UiSettings>(SavePath());
    Vector2 saved;
    std::istringstream(Preferences().GetText(screenKey)) >> saved.x >> saved.y;
    const Vector2 now = Input().ScreenSize();
    if (!settings || saved.x <= 0 || saved.y <= 0 || saved == now) return settings;
    for (auto* list : {&settings->adjustableUIElementSets, &settings->defaultUIElementSets})
        for (Element& element : *list) {
            element.position.x *= now.x / saved.x;
            element.position.y *= now.y / saved.y;
        }
    return settings;
}

bool UiSettings::AreStored() { return Files::Exists(SavePath()); }

bool UiSettings::IsMoved(const Element& set) const {
    const auto usual = std::ranges::find(defaultUIElementSets, set.elementName, &Element::elementName);
    return usual == defaultUIElementSets.end() || Vector3::Distance(usual->position, set.position) > 1 ||
           Vector3::Distance(usual->scale, set.scale) > 0.01f;
}

bool UiSettings::Save() const {
    if (!RecordFile::Save(SavePath(), *this)) return false;
    const Vector2 screen = Input().ScreenSize();
    Preferences().SetText(screenKey, std::to_string(int(screen.x)) + " " + std::to_string(int(screen.y)));
    Preferences().Save();
    return true;
}

}  // namespace game
