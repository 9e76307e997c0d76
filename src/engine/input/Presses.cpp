#include "engine/input/Presses.h"

#include <algorithm>

#include "engine/input/KeyFingers.h"

namespace engine {

bool Presses::IsKeyElsewhere(std::string_view control) const {
    return fingers && fingers->IsKeyElsewhere(Input(), control);
}

std::vector<std::string> Presses::FirstChoices() const {
    return fingers ? fingers->FirstChoices() : std::vector<std::string>();
}

bool Presses::Touches(Key key) const { return fingers && fingers->Takes(Input(), key); }

// Sticks have an effect on the game again once a window has closed, even if they were held all the time. A button that
// was pressed in the window has not.
static bool IsStick(std::string_view control) { return control.find("Stick/") != control.npos; }

void Presses::Keep(const InputDevice& pad, Changes& changes, bool rests) {
    auto& controls = pushed[pad.id].controls;
    const bool touches =
        fingers && std::ranges::any_of(changes, [&](const auto& change) {
            return change.second != 0 && controls[change.first] == 0 && fingers->TakesPad(Input(), change.first);
        });
    for (auto& [name, value] : changes) {
        const std::pair button(pad.id, name);
        float& before = controls[name];
        if (value == 0)
            buttons.erase(button);
        else if (before == 0 && (touches || (rests && !IsStick(name))))
            buttons.insert(button);
        before = value;
        if (rests || buttons.contains(button)) value = 0;
    }
}

}  // namespace engine
