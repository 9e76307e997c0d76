#pragma once

#include <vector>

#include "catalogue/GameObjectType.h"
#include "engine/data/Json.h"

namespace game {

// The strength that the player gave to kinds of actors, as it is stored in the file "SkillsSettings".
struct SkillsSettings {
    struct CharacterSkills {
        int character = 0;    // a GameObjectType
        int hp = 0, dmg = 0;  // 0: the template's

        RECORD_FIELDS(character, hp, dmg)
    };
    std::vector<CharacterSkills> characterSkills;

    RECORD_FIELDS(characterSkills)
};

// Looks these settings up.
class SkillEditor {
public:
    // All zero when the player has not changed this kind.
    static SkillsSettings::CharacterSkills GetSkillsByType(GameObjectType type);
};

}  // namespace game
