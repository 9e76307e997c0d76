#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// The places and sizes that the player has given to the controls of the play screen, stored in the file "UiSettings".
struct UiSettings {
    struct Element {
        std::string elementName;
        Vector3 position;
        Vector3 scale = Vector3::One;

        RECORD_FIELDS(elementName, position, scale)
    };
    std::vector<Element> adjustableUIElementSets;
    std::vector<Element> defaultUIElementSets;

    RECORD_FIELDS(adjustableUIElementSets, defaultUIElementSets)

    // Returns nothing if there is no such file, or if it is damaged. The places are converted to pixels of the current
    // screen, whose size may have changed since they were saved.
    static std::optional<UiSettings> Load();
    static bool AreStored();  // true also if the file can't be read
    // Whether the player has moved or resized the control. One that was left alone stays where the play screen has it,
    // which depends on the shape of the screen.
    bool IsMoved(const Element& set) const;
    bool Save() const;
};

}  // namespace game
