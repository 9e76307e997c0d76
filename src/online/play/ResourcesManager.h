#pragma once

#include <string>
#include <string_view>

#include "catalogue/GameObjectCategory.h"
#include "engine/Forward.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// Places objects in a room by the names of their templates.
struct ResourcesManager {
    static std::string GetItemPrefabName(GameObjectCategory category, std::string_view type);
    // Places the object on all devices, also for players who join later. Returns null if the room refuses it.
    static GameObject* Instantiate(const std::string& name, Vector3 position, Quaternion rotation);
};

}  // namespace game::TarnwickOnline
