#include "services/AdsManager.h"

#include <memory>

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "engine/platform/Platform.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/TransferOwnershipManager.h"

namespace game {

namespace {

void Call(const std::function<void()>& action) {
    if (action) action();
}

// The first notice ends them all. The last one comes alone when the player closes the ad before he has earned anything.
void Show(const std::string& unit, std::function<void()> onReward, std::function<void()> onError,
          std::function<void()> onClosed) {
    Ads& ads = Platform().ads;
    if (!ads.IsReady(unit)) {
        ads.Load(AdFormat::Rewarded, unit);
        return Call(onError);
    }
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
        Call(onReward);
    });
    wait->failed = ads.OnDisplayFailed.Add([=](const AdFormat&, const std::string&) {
        end();
        Call(onError);
    });
    wait->closed = ads.OnHidden.Add([=](const AdFormat&) {
        end();
        Call(onClosed);
    });
    ads.Show(unit);
}

// What he does for others goes on without him.
void BeginOnlineAdWatch(std::function<void()> onReady, std::function<void()> onFailed) {
    Realtime().Me().Set("IsWatchingAd", true);
    if (auto* things = TransferOwnershipManager::Instance())
        things->PrepareLocalPlayerForAd(std::move(onReady), std::move(onFailed));
    else
        onReady();
}

}  // namespace

void AdsManager::ShowRewardedAd(std::function<void()> onReward, std::function<void()> onError, std::string placement,
                                std::string detail, bool force) {
    if (!force) return Call(onReward);
    const std::string unit = placement + "." + detail;
    if (!TarnwickOnline::NetCore::IsOnline()) return Show(unit, onReward, onError, {});
    const auto back = [](std::function<void()> then) {
        return [then = std::move(then)] {
            ResetLocalOnlineAdWatchState();
            Call(then);
        };
    };
    const auto failed = back(onError);
    BeginOnlineAdWatch(
        [=, rewarded = back(onReward), closed = back({})] {
            isPaused = true;
            Show(unit, rewarded, failed, closed);
        },
        failed);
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
