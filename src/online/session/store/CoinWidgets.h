#pragma once

// No scene of the game has any of these components.

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/session/store/ZarvekCoin.h"

namespace game::TarnwickOnline {

// Shows how many coins of one kind this device's player has.
class bl_ZarvekCoinUI : public Component {
public:
    size_t coin = 0;  // index in the list of coins
    Ref<Text> coinText;
    Ref<Image> coinIconImg;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
};

// Shows a price, in each coin that pays for it.
class bl_ZarvekCoinPriceUI : public Component {
public:
    struct CoinUI {
        size_t CoinID = 0;
        Ref<Image> CoinIcon;
        Ref<Text> PriceText;
    };
    std::vector<CoinUI> coins;

    void SetPrice(int realPrice);
    void SetPrice(const ZarvekItemUnlockability& item);
};

}  // namespace game::TarnwickOnline
