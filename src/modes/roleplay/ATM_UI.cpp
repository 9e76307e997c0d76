#include "modes/roleplay/ATM_UI.h"

#include "economy/CoinsManager.h"
#include "modes/roleplay/RPTaskUI.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "services/AdsManager.h"

namespace game {

using TarnwickOnline::bl_PlayerHealthManager;

void ATM_UI::OnEnable() { instance = Ref<ATM_UI>(this); }

void ATM_UI::OnDisable() {
    if (Instance() == this) instance = Ref<ATM_UI>();
}

void ATM_UI::Start() {
    _atmOffer->Initialize([this] { WatchAdForCoins(); }, [this] { HideATMOffer(); });
    // Subscribes here and not in OnEnable, since the play screen may be hidden when the player dies.
    bl_PlayerHealthManager::Died->Add(*this, &ATM_UI::HideATMOffer);
}

void ATM_UI::ShowATMOffer() {
    _atmOffer->Show();
    RPTaskUI::Cover(*this);
}

void ATM_UI::HideATMOffer() {
    _atmOffer->Hide();
    RPTaskUI::Uncover(*this);
}

void ATM_UI::WatchAdForCoins() {
    // The player gets the coins even if the room has closed during the ad.
    const auto reward = [self = Ref<ATM_UI>(this), coins = _coinsReward] {
        CoinsManager::ChangeCoins(coins);
        if (self) self->HideATMOffer();
    };
    AdsManager::ShowRewardedAd(reward, {}, "ATM_Offer", "Click", true);
}

}  // namespace game
