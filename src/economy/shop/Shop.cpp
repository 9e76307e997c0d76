/*
 * Opens the shop, switches between its pages and pays out the reward for an ad.
 */
#include "economy/shop/Shop.h"

#include "economy/CoinsManager.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "engine/base/EnumNames.h"
#include "menu/MainPanelManager.h"
#include "services/AdsManager.h"

namespace game {

void Shop::Show() {
    // Shops over a map have their own window; the one in the menu leaves it empty and is opened as
    // a panel.
    if (window)
        window->SetActive(true);
    else if (auto* menu = MainPanelManager::Instance())
        menu->OpenPanel("Shop");
}

void Shop::SwitchContent(const std::string& shopTab) {
    _currentTab = shopTab;
    // Everything is hidden in a loop of its own because Offers and Skins share a page: in a single
    // loop, Skins would hide what Offers has just shown.
    for (const ShopTab& tab : tabs) tab.content->SetActive(false);
    for (const ShopTab& tab : tabs) {
        const bool isOpen = NameOf(tab.tabType) == shopTab;
        tab.button->color = isOpen ? selectedButtonColor : defaultButtonColor;
        if (!isOpen) continue;
        tab.content->SetActive(true);
        if (auto* offers = tab.content->GetComponent<CharactersCategoryOffersController>())
            offers->SelectTab(tab.tabType == ShopTabs::Skins ? "GravyGun" : "Character");
    }
}

void Shop::ClaimDailyReward() { AdsManager::ShowRewardedAd(&AddCoinsForDailyReward, {}, "DailyReward", "25", true); }

void Shop::AddCoinsForDailyReward() { CoinsManager::ChangeCoins(25); }

}  // namespace game
