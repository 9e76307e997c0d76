#include "core/PlayerPrefsSaves.h"

#include <string>

#include "engine/data/Preferences.h"

namespace game {

static std::string FirstSpawnKey(std::string_view typeName) { return "HasFirstSpawn_" + std::string(typeName); }

bool PlayerPrefsSaves::HasFirstSpawn(std::string_view typeName) {
    return Preferences().GetInt(FirstSpawnKey(typeName)) == 1;
}

void PlayerPrefsSaves::SaveFirstSpawn(std::string_view typeName) {
    if (HasFirstSpawn(typeName)) return;
    Preferences().SetInt(FirstSpawnKey(typeName), 1);
    Preferences().Save();
}

}  // namespace game
