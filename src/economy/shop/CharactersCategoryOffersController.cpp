/*
 * Fills the shop's page with a card for each item of ShopItemsConfig, groups the cards into tabs
 * and carries a purchase from the click to the payment. A click on a card goes to OnItemClick,
 * which opens either the page of coins or the confirmation popup, and the popup's button leads to
 * PurchaseItem. Initialize has to run first, since the other methods work on the lists of tabs and
 * cards that it builds.
 */
#include "economy/shop/CharactersCategoryOffersController.h"

#include <algorithm>

#include "catalogue/MainKelvaryPanel.h"
#include "economy/CoinsManager.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/Shop.h"
#include "economy/shop/ShopHandler.h"
#include "economy/shop/ShopPurchasableItem.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "services/AnalticsManager.h"

namespace game {

using Controller = CharactersCategoryOffersController;

// Whether the player has the item. He may also have got it from the merge machine, which gives away things that the
// shop sells.
bool Controller::IsUnlocked(const ShopItemData& item) {
    return ShopHandler::IsPurchased(item.Id) || Preferences().GetInt("MergeUnlock_" + item.Id) == 1;
}

void Controller::Initialize() {
    _tabs.clear();
    _items.clear();
    for (const auto& tab : ShopItemsConfig::Instance().ShopItemsData) {
        std::vector<Ref<GameObject>> cards;
        for (const ShopItemData& item : tab.ShopItemsData) {
            auto& card = ShopPurchasableItem::Build(_content->gameObject, tab.Type, item);
            card.Initialize(item, [this, type = tab.Type, item] { OnItemClick(type, item); });
            // Copies an unlock from the merge machine into the list of bought items, so that the
            // check on the next line, and later the one in PurchaseItem, finds it there.
            if (IsUnlocked(item)) ShopHandler::SavePurchased(item.Id);
            card.SetPurchased(ShopHandler::IsPurchased(item.Id));
            card.gameObject.SetActive(false);
            cards.emplace_back(card.gameObject);
            _items.emplace_back(card);
        }
        const std::string id(NameOf(tab.Type));
        const auto button = std::ranges::find_if(_tabButtons, [&](const auto& each) { return each->Id == id; });
        // A tab without a matching button still gets its cards, but has an empty reference and no
        // click that could select it.
        _tabs.emplace_back(id, button == _tabButtons.end() ? Ref<Logic::UI::Shop::TabButton>() : *button, cards);
        if (button != _tabButtons.end()) (*button)->Initialize([this, id] { SelectTab(id); });
    }
    // Selection waits until all tabs are added, because _selectedTab points into the vector and a
    // later emplace_back could move its elements.
    for (auto& tab : _tabs) tab.OnDeselected();
    if (!_tabs.empty()) SelectTab(_tabs.front().Id);
}

void Controller::SelectTab(std::string_view id) {
    const auto tab = std::ranges::find(_tabs, id, &Logic::UI::Shop::Tab::Id);
    // An unknown name keeps the present tab, and a click on the open tab doesn't close and reopen
    // it.
    if (tab == _tabs.end() || &*tab == _selectedTab) return;
    if (_selectedTab) _selectedTab->OnDeselected();
    _selectedTab = &*tab;
    _selectedTab->OnSelected();
}

void Controller::OnItemClick(ShopItemType type, const ShopItemData& item) {
    // The exact price is enough: with 100 coins an item for 100 goes to the popup, one for 101 to
    // the page of coins.
    if (*CoinsManager::coins >= item.PriceCoins) return ShowPopup(type, item);
    if (auto* shop = GetComponentInParent<Shop>(true)) shop->OpenShopCoins();
}

void Controller::ShowPopup(ShopItemType type, const ShopItemData& item) {
    // The popup keeps this function until the player answers, so it holds copies of the type and
    // the item and checks that the controller still exists.
    if (auto* popup = ItemPurchaseConfirmPopup::Instance())
        popup->Show(type, item, [self = Ref<Controller>(this), type, item] {
            if (self) self->PurchaseItem(type, item);
        });
}

void Controller::PurchaseItem(ShopItemType type, const ShopItemData& item) {
    // Keeps a second press of the button from paying again for an item that is already recorded.
    if (ShopHandler::IsPurchased(item.Id)) return;
    const auto store = [&] { return ShopHandler::SavePurchased(item.Id); };
    const Payment payment = CoinsManager::DecreaseCoins(item.PriceCoins, store);
    // Another running game of this player has spent the coins.
    if (payment == Payment::TooFewCoins) return OnItemClick(type, item);
    if (payment != Payment::Done) return;
    ShowUnlocked(item.Id);
    using Category = PlayerSkinManager::Category;
    // Characters aren't put on here. Any type besides Character and GravyGun counts as a crowbar,
    // so a new type needs a case of its own.
    if (type != ShopItemType::Character)
        PlayerSkinManager::WearItem(type == ShopItemType::GravyGun ? Category::Physgun : Category::Crowbar, item.Id);
    if (auto* popup = ItemPurchaseConfirmPopup::Instance()) popup->Hide();
    AnalticsManager::SendEvent("hard_currency_spend", item.Id);
    OnPurchasedItem->Raise();
}

void Controller::ShowUnlocked(const std::string& id) {
    const auto card = std::ranges::find_if(_items, [&](const auto& each) { return each->Id == id; });
    if (card != _items.end()) (*card)->SetPurchased(true);
    if (auto* panel = MainKelvaryPanel::Instance()) panel->UpdateCoinsPurchasableItems();
}

// Reads both records again, since the merge machine may have unlocked something after Initialize
// ran.
void Controller::UpdatePurchasedItems() {
    for (const Ref<ShopPurchasableItem>& card : _items)
        card->SetPurchased(ShopHandler::IsPurchased(card->Id) || Preferences().GetInt("MergeUnlock_" + card->Id) == 1);
}

void Controller::OnDisable() {
    // The popup has a canvas of its own, so hiding this page wouldn't hide it.
    if (auto* popup = ItemPurchaseConfirmPopup::Instance()) popup->Hide();
}

}  // namespace game
