/*
 * Looks up item packs in the configuration: which one contains an object type, and what one costs.
 * Both questions go through FindItemPack, which differs only in the condition it is given.
 */
#include "economy/OffersManager.h"

#include <algorithm>
#include <vector>

#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"

namespace game {

namespace {

struct ItemPack {
    std::string id;
    float price = 0;
    std::vector<std::string> objects;  // types of the catalogue

    RECORD_FIELDS(id, price, objects)
};

// Returns the first pack that fits, or null if the list can't be loaded or none does.
const ItemPack* FindItemPack(const std::function<bool(const ItemPack&)>& fits) {
    const auto packs = Resources().Load<std::vector<ItemPack>>("Configs/ItemPacks");
    if (!packs) return nullptr;
    const auto found = std::ranges::find_if(*packs, fits);
    return found == packs->end() ? nullptr : &*found;
}

}  // namespace

std::string OffersManager::FindPack(GameObjectType type) {
    const std::string_view name = NameOf(type);
    const ItemPack* pack =
        FindItemPack([&](const ItemPack& each) { return std::ranges::count(each.objects, name) > 0; });
    return pack ? pack->id : "";
}

float OffersManager::GetFixedPriceById(const std::string& id) {
    const ItemPack* pack = FindItemPack([&](const ItemPack& each) { return each.id == id; });
    // An unknown id also gives 0, so the price alone doesn't tell whether the pack exists.
    return pack ? pack->price : 0;
}

}  // namespace game
