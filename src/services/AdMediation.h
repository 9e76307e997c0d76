#pragma once

#include <optional>
#include <string>

#include "engine/base/Component.h"
#include "engine/platform/Ads.h"
#include "services/AdsMediator.h"

namespace game {

// Keeps ads loaded, pauses the game while one is shown, and reports how much each has earned. The ids of its ad units
// come from the settings.
class AdMediation : public AdsMediator {
public:
    void InitializeAds(bool testAds) override;
    void ShowRewardedAd(Action rewardAction, Action errorAction) override;
    // Shows no ad: it calls `closeAction` at once, so the player goes on.
    void ShowInterstitial(Action closeAction, Action errorAction) override;
    void ShowBanner() override;
    void HideBanner() override;
    Rect GetBannerLayout() override;
    bool IsRewardAdReady() override { return IsRewardedVideoReady(); }
    static bool IsRewardedVideoReady();

private:
    // A rewarded ad from the moment it is shown until it has left the screen.
    struct Watch {
        Action reward, error;
        bool rewardWasGranted = false;
    };

    void OnSdkInitialized();
    void OnLoaded(AdFormat format) { RetryAttempt(format) = 0; }
    void OnLoadFailed(AdFormat format);
    void OnRewarded();
    void OnHidden();
    void OnDisplayFailed();
    void OnAdRevenuePaid(const PaidImpression& impression);
    void RequestRewardedVideo();
    void CreateMaxBannerAd();
    int& RetryAttempt(AdFormat format);

    std::optional<Watch> watch;
    bool isFirstLoadRwrd = true;
    bool bannerIsShowing = false;
    int _interstitialRetryAttempt = 0, _rewardedRetryAttempt = 0;  // failed loads in a row
};

// Starts the network that bids for places where ads are shown.
class AmazonInit : public Component {
public:
    void Wake() override;
};

}  // namespace game
