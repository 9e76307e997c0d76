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
    bl_PlayerHealthManager::Died->Add(*this, &ATM_UI::HideATMOffer);  // the play screen may be away by then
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
    // They are his, even if the room has closed meanwhile.
    const auto reward = [self = Ref<ATM_UI>(this), coins = _coinsReward] {
        CoinsManager::ChangeCoins(coins);
        if (self) self->HideATMOffer();
    };
    AdsManager::ShowRewardedAd(reward, {}, "ATM_Offer", "Click", true);
}

}  // namespace game
