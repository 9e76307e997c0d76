#pragma once

#include "economy/shop/ShopItemsConfig.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "menu/ShopTab.h"

namespace game {

class Shop;
class ShopPurchasableItem;

// The page of the shop that sells characters and skins for the gravity gun and the crowbar. Each kind has a tab of its
// own.
class CharactersCategoryOffersController : public Component {
public:
    static inline Static<Event<>> OnPurchasedItem;

    Ref<Transform> _content;                                   // parent of the cards
    std::vector<Ref<Logic::UI::Shop::TabButton>> _tabButtons;  // one for each tab of ShopItemsConfig

    void Initialize();
    void SelectTab(std::string_view id);  // `id` is the name of a ShopItemType
    void OnItemClick(ShopItemType type, const ShopItemData& item);
    void ShowPopup(ShopItemType type, const ShopItemData& item);  // asks the player before he buys
    void PurchaseItem(ShopItemType type, const ShopItemData& item);
    void UpdatePurchasedItems();  // call when something was bought or unlocked elsewhere

    void Wake() override { Initialize(); }
    void OnEnable() override { UpdatePurchasedItems(); }
    void OnDisable() override;

private:
    static bool IsUnlocked(const ShopItemData& item);
    void ShowUnlocked(const std::string& id);

    std::vector<Logic::UI::Shop::Tab> _tabs;
    Logic::UI::Shop::Tab* _selectedTab = nullptr;
    std::vector<Ref<ShopPurchasableItem>> _items;
};

}  // namespace game
