#pragma once

#include <string>
#include <string_view>

#include "catalogue/GameObjectCategory.h"
#include "engine/Forward.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// What players of a room place by the name of its template.
struct ResourcesManager {
    static std::string GetItemPrefabName(GameObjectCategory category, std::string_view type);
    // On all devices, and for who comes later. Null when the room refuses.
    static GameObject* Instantiate(const std::string& name, Vector3 position, Quaternion rotation);
};

}  // namespace game::TarnwickOnline
