#pragma once

#include "core/Singleton.h"
#include "modes/roleplay/UIOffer.h"

namespace game {

// The offer of a cash machine: coins for watching an ad.
class ATM_UI : public SingletonHolder<ATM_UI> {
public:
    Ref<UIOffer> _atmOffer;
    int _coinsReward = 25;

    void ShowATMOffer();
    void HideATMOffer();
    void WatchAdForCoins();

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
};

}  // namespace game
