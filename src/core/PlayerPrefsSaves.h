#pragma once

#include <string_view>

namespace game {

// Remembers which types of object the player has ever spawned.
class PlayerPrefsSaves {
public:
    static bool HasFirstSpawn(std::string_view typeName);
    static void SaveFirstSpawn(std::string_view typeName);
};

}  // namespace game
