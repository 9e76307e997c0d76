#include "economy/shop/Shop.h"

#include "economy/CoinsManager.h"
#include "services/AdsManager.h"

namespace game {

void Shop::Show() { gameObject.SetActive(true); }

void Shop::OpenShopCoins() {
    Show();
    SwitchContent("Coins");
}

void Shop::SwitchContent(const std::string&) {}

void Shop::ClaimDailyReward() {
    const Ref<Shop> self(this);
    AdsManager::ShowRewardedAd(
        [self] {
            if (self) self->AddCoinsForDailyReward();
        },
        {}, "DailyReward", "25", true);
}

void Shop::AddCoinsForDailyReward() { CoinsManager::ChangeCoins(25); }

}  // namespace game
