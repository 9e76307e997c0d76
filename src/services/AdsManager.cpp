#include "services/AdsManager.h"

#include <memory>

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "engine/platform/Platform.h"
#include "online/session/NetPlayer.h"

namespace game {

void AdsManager::ShowRewardedAd(std::function<void()> onReward, std::function<void()> onError, std::string placement,
                                std::string detail, bool force) {
    if (!force) {
        if (onReward) onReward();
        return;
    }
    Ads& ads = Platform().ads;
    const std::string unit = placement + "." + detail;
    if (!ads.IsReady(unit)) {
        ads.Load(AdFormat::Rewarded, unit);
        if (onError) onError();
        return;
    }
    // The first notice ends them all. The last one comes alone when the player closes the ad before he has earned
    // anything; then nobody is called.
    struct Wait {
        Subscription rewarded, failed, closed;
    };
    const auto wait = std::make_shared<Wait>();
    const auto end = [&ads, wait] {
        ads.OnRewarded.Remove(wait->rewarded);
        ads.OnDisplayFailed.Remove(wait->failed);
        ads.OnHidden.Remove(wait->closed);
    };
    wait->rewarded = ads.OnRewarded.Add([=](const AdFormat&) {
        end();
        if (onReward) onReward();
    });
    wait->failed = ads.OnDisplayFailed.Add([=](const AdFormat&, const std::string&) {
        end();
        if (onError) onError();
    });
    wait->closed = ads.OnHidden.Add([=](const AdFormat&) { end(); });
    ads.Show(unit);
}

void AdsManager::ResetLocalOnlineAdWatchState() {
    isPaused = false;
    Realtime().Me().Set("IsWatchingAd", false);
    Realtime().SendNow();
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
