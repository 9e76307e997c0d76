#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game {

class CharactersCategoryOffersController;

// The window where the player spends his coins, and gets some for an ad. The menu and the maps have the same one.
class Shop : public Singleton<Shop> {
public:
    // Offers and skins are two tabs of one page.
    enum class ShopTabs { Offers, Coins, Skins };
    struct ShopTab {
        ShopTabs tabType = ShopTabs::Offers;
        Ref<GameObject> content;
        Ref<Image> button;
    };
    std::vector<ShopTab> tabs;
    Color defaultButtonColor, selectedButtonColor;
    Ref<GameObject> window;  // all of it; in the menu it is a panel

    void Show();
    void OpenShopCoins() { Open("Coins"); }
    void OpenCharactersTabShop() { Open("Offers"); }
    void SwitchContent(const std::string& shopTab);  // by the names of ShopTabs

    void ClaimDailyReward();  // an ad, and as often as he likes
    static void AddCoinsForDailyReward();

    void OnEnable() override { SwitchContent(std::string(_currentTab)); }

    // Fills a window, below `top` canvas units for its title.
    static Shop& Build(GameObject& window, float top);

private:
    void Open(const std::string& shopTab) {
        Show();
        SwitchContent(shopTab);
    }

    std::string _currentTab = "Offers";
};

}  // namespace game
