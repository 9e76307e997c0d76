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

// All advertising goes through here. A player of a room who watches an ad counts as absent: his things are handed to
// the others before it starts.
class AdsManager {
public:
    using Action = std::function<void()>;

    static inline Static<bool> isPaused{false};  // an ad is being shown to the own player
    static inline Static<Event<>> OnInterstitialTimerReset;

    static void Initialize();
    static bool IsInitialized() { return *s_initialized; }

    // Only with `forceToWatch` an ad is shown; otherwise the player has his reward at once. One who closes the ad too
    // early gets neither reward nor error. Whoever asks for a second ad meanwhile gets the error.
    static void ShowRewardedAd(Action rewardAction, Action errorAction, std::string placement, std::string detail,
                               bool forceToWatch);
    static bool IsRewardAdReady();

    // None is displayed any more: `closeAction` runs at once.
    static void ShowInterstitial(Action closeAction, Action errorAction);
    static void ShowInterstitial() { ShowInterFromEditor({}); }
    // Not again within this many seconds of the last ad; the player then just goes on.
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
    static bool IsWatching() { return *s_watching; }  // the player on this device, or he is about to
    // He watches none, and his room knows.
    static void ResetLocalOnlineAdWatchState();

    static bool IsPlayerWatchingAd(const Player* player);
    static bool IsRealtimeViewOwnerWatchingAd(const NetworkView* view);
    static bool IsNetPlayerWatchingAd(const NetPlayer* netPlayer);
    // The object belongs to the avatar of such a player.
    static bool IsTransformOwnedByAdWatchingPlayer(const Transform* targetTransform);

private:
    static AdsMediator& Mediator();

    static inline Static<bool> s_initialized{false};
    static inline Static<std::shared_ptr<AdsMediator>> s_mediator;
    static inline Static<double> s_lastInterstitialTime{0.0};  // game time
    static inline Static<bool> s_watching{false};              // a forced ad was asked for and is not over
    static inline Static<int> s_requests{0};                   // of ads in rooms
    static inline Static<Action> s_cutOff;  // while his things are handed on: what happens if he leaves the room
};

}  // namespace game
