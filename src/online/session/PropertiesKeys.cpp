#include "online/session/PropertiesKeys.h"

#include "engine/data/Preferences.h"

namespace game::TarnwickOnline {

static constexpr std::string_view maker = "Kelvary", product = "Kelvary";

std::string PropertiesKeys::GetUniqueKey(std::string_view key) {
    return std::string(maker) + "." + std::string(product) + "." + std::string(key);
}

std::string PropertiesKeys::GetUniqueKeyForPlayer(std::string_view key, std::string_view player) {
    return std::string(maker) + "." + std::string(product) + "." + std::string(player) + "." + std::string(key);
}

bool PropertiesKeys::GetBoolPrefs(std::string_view key, bool otherwise) {
    return Preferences().GetInt(key, otherwise) == 1;
}

void PropertiesKeys::SetBoolPrefs(std::string_view key, bool value) { Preferences().SetInt(key, value); }

}  // namespace game::TarnwickOnline
