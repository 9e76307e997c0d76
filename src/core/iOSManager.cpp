#include "core/iOSManager.h"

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

}  // namespace game
