#pragma once

#include <string>

#include "core/GameObjectType.h"

namespace game {

// Packs of things from the catalogue that have a price together: assets/Configs/ItemPacks.json.
class OffersManager {
public:
    // The first pack with an item of the type; empty for none.
    static std::string FindPack(GameObjectType type);
    static float GetFixedPriceById(const std::string& id);  // 0 for an unknown pack
};

}  // namespace game
