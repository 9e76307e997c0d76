/*
 * Loads the shop's catalogue on first use and looks up items in it by id or by skin.
 */
#include "economy/shop/ShopItemsConfig.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace game {

const ShopItemsConfig& ShopItemsConfig::Instance() {
    static const Static<std::optional<ShopItemsConfig>> instance;
    if (*instance) return **instance;
    // Created before loading, so a failed load leaves an empty catalogue, which later calls return
    // without trying again.
    instance->emplace();
    using Tabs = std::map<std::string, std::vector<ShopItemData>>;  // keys are the names of ShopItemType
    const auto tabs = Resources().Load<Tabs>("Configs/ShopItems");
    if (!tabs) Log::Error("The shop has nothing to sell");
    // This order becomes the order of the tabs, and the shop selects the first; the map alone
    // would put Crowbar before GravyGun. Types without an entry are skipped.
    for (const ShopItemType type : {ShopItemType::Character, ShopItemType::GravyGun, ShopItemType::Crowbar})
        if (const auto tab = tabs ? tabs->find(std::string(NameOf(type))) : Tabs::const_iterator();
            tabs && tab != tabs->end())
            (*instance)->ShopItemsData.push_back({type, tab->second});
    return **instance;
}

// The result points into `config` and is null if nothing fits. Only the first tab of the type is
// searched.
static const ShopItemData* FindItem(const ShopItemsConfig& config, ShopItemType type, const auto& fits) {
    for (const auto& tab : config.ShopItemsData) {
        if (tab.Type != type) continue;
        const auto found = std::ranges::find_if(tab.ShopItemsData, fits);
        return found == tab.ShopItemsData.end() ? nullptr : &*found;
    }
    return nullptr;
}

const ShopItemData* ShopItemsConfig::GetShopItemData(ShopItemType type, const std::string& id) const {
    return FindItem(*this, type, [&](const ShopItemData& item) { return item.Id == id; });
}

const ShopItemData* ShopItemsConfig::GetShopSkinData(ShopItemType type, int skinId) const {
    // A skinId of 0 finds nothing, even if an item has 0 as its SkinId.
    return FindItem(*this, type, [&](const ShopItemData& item) { return skinId != 0 && item.SkinId == skinId; });
}

}  // namespace game
