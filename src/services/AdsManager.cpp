#include "services/AdsManager.h"

#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "online/session/NetPlayer.h"
#include "online/session/TransferOwnershipManager.h"
#include "services/AdMediation.h"
#include "services/AnalticsManager.h"

namespace game {

void AdsManager::Initialize() {
    if (std::exchange(*s_initialized, true)) return LoggerHelper::Log("Ads Manager already initialized.");
    s_mediator = std::make_shared<AdMediation>();
    (*s_mediator)->InitializeAds(false);
}

AdsMediator& AdsManager::Mediator() {
    if (!*s_initialized) Initialize();
    return **s_mediator;
}

// --- Rewarded ads ---

void AdsManager::ShowRewardedAd(Action rewardAction, Action errorAction, std::string placement, std::string detail,
                                bool forceToWatch) {
    AdsMediator& mediator = Mediator();
    if (!forceToWatch) return AdsMediator::Call(rewardAction);
    if (std::exchange(*s_watching, true)) return AdsMediator::Call(errorAction);

    const bool inRoom = GameStatus::IsOnline();
    const auto end = [inRoom] {
        s_watching = false;
        if (inRoom) EndOnlineAdWatch();
    };
    const auto fail = [=] {
        end();
        AdsMediator::Call(errorAction);
    };
    const auto show = [=, &mediator] {
        isPaused = true;
        mediator.onClosedWithoutReward = end;
        mediator.ShowRewardedAd(
            [=] {
                end();
                AdsMediator::Call(rewardAction);
                ResetInterstitialTimer();
            },
            fail);
        AnalticsManager::RewardAnalitic(placement, detail);
    };
    if (!inRoom) return show();

    // If the player leaves the room before his things are handed over, no ad is shown, and later answers are ignored.
    const int number = ++*s_requests;
    s_cutOff = [=] {
        s_watching = false;
        AdsMediator::Call(errorAction);
    };
    const auto unlessCutOff = [number](Action then) {
        return [number, then = std::move(then)] {
            if (number == *s_requests && std::exchange(*s_cutOff, nullptr)) then();
        };
    };
    BeginOnlineAdWatch(unlessCutOff(show), unlessCutOff(fail));
}

bool AdsManager::IsRewardAdReady() { return *s_mediator && (*s_mediator)->IsRewardAdReady(); }

// --- Other formats ---

void AdsManager::ShowInterstitial(Action closeAction, Action errorAction) {
    AdsMediator& mediator = Mediator();
    isPaused = true;
    mediator.ShowInterstitial(
        [=] {
            AdsMediator::Call(closeAction);
            ResetInterstitialTimer();
        },
        errorAction);
    isPaused = false;  // ShowInterstitial shows no ad, so it is over already
    AnalticsManager::InterAnalitic();
}

void AdsManager::ShowInterstitial(Action closeAction, Action errorAction, float minInterval) {
    if (Time().Now() - *s_lastInterstitialTime < minInterval) return AdsMediator::Call(closeAction);
    ShowInterstitial(std::move(closeAction), std::move(errorAction));
}

void AdsManager::ShowInterFromEditor(Action closeAction) {
    ShowInterstitial(std::move(closeAction), {});
    AnalticsManager::InterAnalitic();
}

void AdsManager::ResetInterstitialTimer() {
    s_lastInterstitialTime = Time().Now();
    OnInterstitialTimerReset->Raise();
}

void AdsManager::ShowBanner() { Mediator().ShowBanner(); }
void AdsManager::HideBanner() { Mediator().HideBanner(); }
Rect AdsManager::GetBannerLayout() { return Mediator().GetBannerLayout(); }

// --- In rooms ---

// Tells the room that the player is absent, and hands his things over to the others, so that they go on without him.
void AdsManager::BeginOnlineAdWatch(Action onReady, Action onFailed) {
    Realtime().Me().Set("IsWatchingAd", true);
    if (auto* things = TransferOwnershipManager::Instance())
        things->PrepareLocalPlayerForAd(std::move(onReady), std::move(onFailed));
    else
        AdsMediator::Call(onReady);
}

void AdsManager::ResetLocalOnlineAdWatchState() {
    isPaused = false;
    Realtime().Me().Set("IsWatchingAd", false);
    Realtime().SendNow();
    if (const Action cutOff = std::exchange(*s_cutOff, nullptr)) cutOff();
}

bool AdsManager::IsPlayerWatchingAd(const Player* player) { return player && player->Get<bool>("IsWatchingAd"); }

bool AdsManager::IsRealtimeViewOwnerWatchingAd(const NetworkView* view) {
    Room* room = Realtime().CurrentRoom();
    return view && room && IsPlayerWatchingAd(room->Find(view->Owner()));
}

bool AdsManager::IsNetPlayerWatchingAd(const NetPlayer* netPlayer) {
    return netPlayer && IsRealtimeViewOwnerWatchingAd(ViewOf(netPlayer->gameObject));
}

bool AdsManager::IsTransformOwnedByAdWatchingPlayer(const Transform* targetTransform) {
    return targetTransform && IsNetPlayerWatchingAd(targetTransform->GetComponentInParent<NetPlayer>(true));
}

}  // namespace game
