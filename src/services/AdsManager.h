#pragma once

#include <functional>
#include <string>

#include "engine/base/Static.h"
#include "engine/net/Player.h"

namespace engine {
class NetworkView;
}

namespace game {

class NetPlayer;

// All advertising goes through here. A player of a room who watches an ad counts as absent.
class AdsManager {
public:
    static inline Static<bool> isPaused{false};  // an ad is being shown to the own player

    // Only with `force` an ad is shown; otherwise the player has his reward at once.
    static void ShowRewardedAd(std::function<void()> onReward, std::function<void()> onError, std::string placement,
                               std::string detail, bool force);

    // He watches none, and his room knows.
    static void ResetLocalOnlineAdWatchState();

    static bool IsPlayerWatchingAd(const Player* player);
    static bool IsRealtimeViewOwnerWatchingAd(const NetworkView* view);
    static bool IsNetPlayerWatchingAd(const NetPlayer* netPlayer);
    // The object belongs to the avatar of such a player.
    static bool IsTransformOwnedByAdWatchingPlayer(const Transform* targetTransform);
};

}  // namespace game
