#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game {

class SwitchUiVisibilityButton;

// The window where the player spends his coins, and gets some for an ad. The menu and the maps have the same one.
class Shop : public Singleton<Shop> {
public:
    enum class ShopTabs { Offers, Coins, Skins };
    struct ShopTab {
        ShopTabs tabType = ShopTabs::Offers;
        Ref<GameObject> content;
        Ref<Image> button;
    };
    std::vector<ShopTab> tabs;

    // Instance() answers null where there is no shop.
    void Show();
    void OpenShopCoins();
    void SwitchContent(const std::string& shopTab);  // by the names of ShopTabs

    void ClaimDailyReward();  // an ad, and as often as he likes
    void AddCoinsForDailyReward();
};

}  // namespace game
