#pragma once

#include "core/Singleton.h"

namespace game {

class UIOffer;

// What a cash machine offers: coins for watching an ad.
class ATM_UI : public SingletonHolder<ATM_UI> {
public:
    Ref<GameObject> _rpTaskUI;  // hidden meanwhile
    Ref<UIOffer> _atmOffer;
    int _coinsReward = 25;

    void ShowATMOffer();
    void HideATMOffer();
    void WatchAdForCoins();
    void GetCoins();
    void OnPlayerDied();

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void OnDestroy() override;
};

}  // namespace game
