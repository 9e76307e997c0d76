#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// Where the player has put the parts of the play screen: the file "UiSettings".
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

    // Nothing when there is no such file, or when it is damaged. The places are pixels of the present screen, whatever
    // its size was when they were saved.
    static std::optional<UiSettings> Load();
    static bool AreStored();  // also while they can't be read
    // Whether the player wants it elsewhere, or in another size. What he left alone stands where the play screen has
    // it, which differs with the shape of the screen.
    bool IsMoved(const Element& set) const;
    bool Save() const;
};

}  // namespace game
