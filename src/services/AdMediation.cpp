#include "services/AdMediation.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "engine/base/EnumNames.h"
#include "engine/platform/Platform.h"
#include "scene/PauseManager.h"
#include "services/AF_EventsHandler.h"
#include "services/AdsManager.h"
#include "services/AnalticsManager.h"
#include "services/CloudAnalyticManager.h"
#include "services/GlobalStates.h"

namespace game {

namespace {

std::string SettingOr(const char* name, const char* otherwise) {
    const std::string setting = Platform().Setting(name);
    return setting.empty() ? otherwise : setting;
}

std::string UnitOf(AdFormat format) {
    switch (format) {
        case AdFormat::Interstitial: return SettingOr("interstitialAdUnit", "interstitial");
        case AdFormat::Rewarded: return SettingOr("rewardedAdUnit", "rewarded");
        default: return SettingOr("bannerAdUnit", "banner");
    }
}

void Load(AdFormat format) { Platform().ads.Load(format, UnitOf(format)); }

// Asks for a bid. Its answer, or its error, is passed on when the ad unit is loaded next.
void RequestBid(AdFormat format, const char* slot, int width, int height, std::function<void()> then) {
    Platform().ads.RequestBid(Platform().Setting(slot), width, height,
                              [format, then = std::move(then)](const std::string& answer, const std::string& error) {
                                  auto& extras = Platform().ads.extras[UnitOf(format)];
                                  if (error.empty())
                                      extras["amazon_ad_response"] = answer;
                                  else
                                      extras["amazon_ad_error"] = error;
                                  then();
                              });
}

void Resume() {
    if (PauseManager* pause = PauseManager::Instance()) pause->PlayApplication();
}

}  // namespace

void AdMediation::InitializeAds(bool /*testAds*/) {
    Ads& ads = Platform().ads;
    ads.consent = true;
    ads.userId = Platform().device.id;
    ads.OnInitialized.Add([this] { OnSdkInitialized(); });
    ads.Initialize();
}

void AdMediation::OnSdkInitialized() {
    Ads& ads = Platform().ads;
    ads.OnRevenuePaid.Add([this](const PaidImpression& impression) { OnAdRevenuePaid(impression); });
    LoggerHelper::Log("The ad service is initialized");
    ads.OnLoaded.Add([this](AdFormat format) { OnLoaded(format); });
    ads.OnLoadFailed.Add([this](AdFormat format, const std::string&) { OnLoadFailed(format); });
    const auto ifRewarded = [this](void (AdMediation::*notice)()) {
        return [this, notice](AdFormat format) {
            if (format == AdFormat::Rewarded) (this->*notice)();
        };
    };
    ads.OnRewarded.Add(ifRewarded(&AdMediation::OnRewarded));
    ads.OnHidden.Add(ifRewarded(&AdMediation::OnHidden));
    ads.OnDisplayFailed.Add([this](AdFormat format, const std::string&) {
        if (format == AdFormat::Rewarded) OnDisplayFailed();
    });
    Load(AdFormat::Interstitial);
    Load(AdFormat::Rewarded);
}

int& AdMediation::RetryAttempt(AdFormat format) {
    return format == AdFormat::Interstitial ? _interstitialRetryAttempt : _rewardedRetryAttempt;
}

// Tries to load the ad again after 2, 4, 8 … seconds, and later every 64 seconds.
void AdMediation::OnLoadFailed(AdFormat format) {
    const int attempt = std::min(6, ++RetryAttempt(format));
    Platform().After(std::exp2(float(attempt)), [format] { Load(format); });
}

// --- Rewarded ads ---

bool AdMediation::IsRewardedVideoReady() { return Platform().ads.IsReady(UnitOf(AdFormat::Rewarded)); }

void AdMediation::RequestRewardedVideo() {
    if (std::exchange(isFirstLoadRwrd, false))
        RequestBid(AdFormat::Rewarded, "rewardedBidSlot", 320, 480, [] { Load(AdFormat::Rewarded); });
    else
        Load(AdFormat::Rewarded);
}

void AdMediation::ShowRewardedAd(Action rewardAction, Action errorAction) {
    if (watch) return Call(errorAction);
    RequestRewardedVideo();
    if (!IsRewardedVideoReady()) return Call(errorAction);
    watch = Watch{std::move(rewardAction), std::move(errorAction)};
    Platform().ads.Show(UnitOf(AdFormat::Rewarded));
    if (PauseManager* pause = PauseManager::Instance()) pause->PauseApplication();
}

void AdMediation::OnRewarded() {
    if (!watch || std::exchange(watch->rewardWasGranted, true)) return;
    Resume();
    Call(Action(watch->reward));
}

void AdMediation::OnHidden() {
    RequestRewardedVideo();
    AdsManager::ResetInterstitialTimer();
    const auto ended = std::exchange(watch, std::nullopt);
    if (!ended || ended->rewardWasGranted) return;
    Resume();
    Call(onClosedWithoutReward);
}

void AdMediation::OnDisplayFailed() {
    Load(AdFormat::Rewarded);
    const auto ended = std::exchange(watch, std::nullopt);
    if (!ended) return;
    Resume();
    Call(ended->error);
}

// --- Other formats ---

void AdMediation::ShowInterstitial(Action closeAction, Action /*errorAction*/) { Call(closeAction); }

void AdMediation::ShowBanner() {
    if (iOSManager::IsIOS()) return CreateMaxBannerAd();
    const auto create = [this] { CreateMaxBannerAd(); };
    if (Platform().device.kind == DeviceKind::Tablet)
        RequestBid(AdFormat::Banner, "tabletBannerBidSlot", 728, 90, create);
    else
        RequestBid(AdFormat::Banner, "phoneBannerBidSlot", 320, 50, create);
}

void AdMediation::CreateMaxBannerAd() {
    LoggerHelper::Log(Format("banner {0}", bannerIsShowing));
    if (std::exchange(bannerIsShowing, true)) return;
    const std::string unit = UnitOf(AdFormat::Banner);
    Platform().ads.extras[unit]["adaptive_banner"] = "true";
    Platform().ads.ShowBanner(unit);
    AnalticsManager::Banner();
    LoggerHelper::Log("banner shown");
}

void AdMediation::HideBanner() {
    if (std::exchange(bannerIsShowing, false)) Platform().ads.HideBanner();
}

Rect AdMediation::GetBannerLayout() { return Platform().ads.BannerLayout(); }

// --- What an ad has earned ---

void AdMediation::OnAdRevenuePaid(const PaidImpression& paid) {
    const ValueTable more{{"country", Platform().ads.country},
                          {"ad_unit", paid.unit},
                          {"ad_type", NameOf(paid.format)},
                          {"placement", paid.placement},
                          {"networkPlacement", paid.networkPlacement}};
    AF_EventsHandler::LogAdRevenue(paid.network, paid.revenue, more);
    CloudAnalyticManager::LogEvent("ad_impression", {{"ad_platform", SettingOr("adPlatform", "mediation")},
                                                     {"ad_source", paid.network},
                                                     {"ad_unit_name", paid.unit},
                                                     {"ad_format", NameOf(paid.format)},
                                                     {"ad_source_place", *GlobalStates::CURRENT_MAP},
                                                     {"value", paid.revenue},
                                                     {"currency", "USD"}});
}

void AmazonInit::Wake() {
    gameObject.KeepAcrossScenes();
    Platform().ads.extras["bidding"] = {{"application", Platform().Setting("biddingApplication")},
                                        {"adNetwork", "mediation"},
                                        {"testMode", "true"},
                                        {"logging", "true"}};
}

}  // namespace game
