#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Static.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game {

// What the player makes: each thing is a file in the folder of its kind.
enum class SaveType { Characters, Weapon, Kelvary };

// Keeps what the player made and unlocked, as plain files in his data folder.
class SaveManager {
public:
    // What was unlocked by watching ads: the file "Rewards".
    struct UnlockedRewards {
        std::vector<std::string> names;

        RECORD_FIELDS(names)
    };

    static inline Static<bool> isLoading{false};  // a saved scene is being put up

    // Adds the name to the file, once.
    static void AddRewardToJson(const std::string& name);

    static Files::Path GetPathByType(SaveType type);
};

// The name in the file of a character that the player made.
struct SavedCharacterName {
    std::string characterName;

    RECORD_FIELDS(characterName)
};

}  // namespace game
