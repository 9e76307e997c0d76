#pragma once

#include <functional>

#include "engine/math/Geometry.h"

namespace game {

// Shows ads for AdsManager, which is the only one to ask it.
class AdsMediator {
public:
    using Action = std::function<void()>;

    static void Call(const Action& action) {  // actions may be missing
        if (action) action();
    }

    virtual ~AdsMediator() = default;
    virtual void InitializeAds(bool testAds) = 0;
    // Exactly one of three is called, once: the reward, the error when nothing can be shown, or the notice below.
    virtual void ShowRewardedAd(Action rewardAction, Action errorAction) = 0;
    virtual void ShowInterstitial(Action closeAction, Action errorAction) = 0;
    virtual void ShowBanner() = 0;
    virtual void HideBanner() = 0;
    virtual Rect GetBannerLayout() = 0;
    virtual bool IsRewardAdReady() = 0;

    Action onClosedWithoutReward;  // the player has left the ad too early
};

}  // namespace game
