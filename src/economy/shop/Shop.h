#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game {

class CharactersCategoryOffersController;

// The window where the player spends his coins, and gets some for watching an ad. The menu and the maps use the same
// one.
class Shop : public Singleton<Shop> {
public:
    // Offers and Skins are two tabs of the same page.
    enum class ShopTabs { Offers, Coins, Skins };
    struct ShopTab {
        ShopTabs tabType = ShopTabs::Offers;
        Ref<GameObject> content;
        Ref<Image> button;
    };
    std::vector<ShopTab> tabs;
    Color defaultButtonColor, selectedButtonColor;
    Ref<GameObject> window;  // the whole window; in the menu it is a panel

    void Show();
    void OpenShopCoins() { Open("Coins"); }
    void OpenCharactersTabShop() { Open("Offers"); }
    void SwitchContent(const std::string& shopTab);  // `shopTab` is the name of a member of ShopTabs

    void ClaimDailyReward();  // gives coins for an ad, as often as the player likes
    static void AddCoinsForDailyReward();

    void OnEnable() override { SwitchContent(std::string(_currentTab)); }

    // Builds the shop inside a window. `top` is the height of the title in canvas units.
    static Shop& Build(GameObject& window, float top);

private:
    void Open(const std::string& shopTab) {
        Show();
        SwitchContent(shopTab);
    }

    std::string _currentTab = "Offers";
};

}  // namespace game
