#pragma once

#include <functional>

#include "engine/math/Geometry.h"

namespace game {

// Shows ads. Only AdsManager calls it.
class AdsMediator {
public:
    using Action = std::function<void()>;

    static void Call(const Action& action) {  // does nothing for an empty action
        if (action) action();
    }

    virtual ~AdsMediator() = default;
    virtual void InitializeAds(bool testAds) = 0;
    // Calls exactly one of three actions, once: `rewardAction`, `errorAction` if no ad can be shown, or
    // `onClosedWithoutReward`.
    virtual void ShowRewardedAd(Action rewardAction, Action errorAction) = 0;
    virtual void ShowInterstitial(Action closeAction, Action errorAction) = 0;
    virtual void ShowBanner() = 0;
    virtual void HideBanner() = 0;
    virtual Rect GetBannerLayout() = 0;
    virtual bool IsRewardAdReady() = 0;

    Action onClosedWithoutReward;  // called when the player closes a rewarded ad too early
};

}  // namespace game
