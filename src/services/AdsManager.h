#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/math/Geometry.h"
#include "engine/net/Player.h"

namespace engine {
class NetworkView;
}

namespace game {

class AdsMediator;
class NetPlayer;

// Shows all ads of the game. A player who watches an ad in a room counts as absent: before the ad starts, his things
// are handed over to the other players.
class AdsManager {
public:
    using Action = std::function<void()>;

    static inline Static<bool> isPaused{false};  // an ad is being shown to this device's player
    static inline Static<Event<>> OnInterstitialTimerReset;

    static void Initialize();
    static bool IsInitialized() { return *s_initialized; }

    // Shows an ad only if `forceToWatch` is true; otherwise the player gets his reward at once. If the player closes
    // the ad too early, neither action is called. If an ad is running already, `errorAction` is called.
    static void ShowRewardedAd(Action rewardAction, Action errorAction, std::string placement, std::string detail,
                               bool forceToWatch);
    static bool IsRewardAdReady();

    // Shows no ad any more: `closeAction` is called at once.
    static void ShowInterstitial(Action closeAction, Action errorAction);
    static void ShowInterstitial() { ShowInterFromEditor({}); }
    // The same, but does nothing except call `closeAction` within `minInterval` seconds of the last ad.
    static void ShowInterstitial(Action closeAction, Action errorAction, float minInterval);
    static void ShowInterstitial(float minInterval) { ShowInterstitial({}, {}, minInterval); }
    static void ShowInterFromEditor(Action closeAction);
    static void ResetInterstitialTimer();

    static void ShowBanner();
    static void HideBanner();
    static Rect GetBannerLayout();  // pixels

    // --- In rooms ---
    static void BeginOnlineAdWatch(Action onReady, Action onFailed);
    static void EndOnlineAdWatch() { ResetLocalOnlineAdWatchState(); }
    static bool IsWatching() { return *s_watching; }  // this device's player watches an ad or is about to
    // Tells the room that this device's player watches no ad.
    static void ResetLocalOnlineAdWatchState();

    static bool IsPlayerWatchingAd(const Player* player);
    static bool IsRealtimeViewOwnerWatchingAd(const NetworkView* view);
    static bool IsNetPlayerWatchingAd(const NetPlayer* netPlayer);
    // Whether the object belongs to the avatar of a player who is watching an ad.
    static bool IsTransformOwnedByAdWatchingPlayer(const Transform* targetTransform);

private:
    static AdsMediator& Mediator();

    static inline Static<bool> s_initialized{false};
    static inline Static<std::shared_ptr<AdsMediator>> s_mediator;
    static inline Static<double> s_lastInterstitialTime{0.0};  // game time
    static inline Static<bool> s_watching{false};              // an ad was requested and is not over yet
    static inline Static<int> s_requests{0};                   // number of the latest ad that was requested in a room
    // Set while the player's things are handed over: called if he leaves the room meanwhile.
    static inline Static<Action> s_cutOff;
};

}  // namespace game
