#include "player/iOSManager.h"

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"

namespace game {

GameObject* iOSManager::GetResource(std::string_view type) {
    if (type.empty() || type == "None") return nullptr;
    if (type == "Menu") return Resources().Load<GameObject>("Menu");
    return Resources().Load<GameObject>("iOS/Content/Prefabs/" + std::string(type));
}

GameObject* iOSManager::CreateMenu(Transform* parent) {
    GameObject* original = GetResource("Menu");
    return original ? &Instantiate(*original, parent) : nullptr;
}

Map::GameType iOSSaves::LastGameType() { return Map::GameType(Preferences().GetInt("LastGameType")); }
void iOSSaves::SetLastGameType(Map::GameType type) { Preferences().SetInt("LastGameType", int(type)); }
int iOSSaves::Level() { return Preferences().GetInt("PlayerLevelCustom", 1); }
void iOSSaves::SetLevel(int level) { Preferences().SetInt("PlayerLevelCustom", level); }

}  // namespace game
