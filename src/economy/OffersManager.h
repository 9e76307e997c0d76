#pragma once

#include <string>

#include "core/GameObjectType.h"

namespace game {

// Packs of catalogue things that are sold together for one price: assets/Configs/ItemPacks.json.
class OffersManager {
public:
    // Returns the id of the first pack that contains this type; empty if there is none.
    static std::string FindPack(GameObjectType type);
    static float GetFixedPriceById(const std::string& id);  // 0 for an unknown pack
};

}  // namespace game
