#include "services/AdsManager.h"

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "online/session/NetPlayer.h"

namespace game {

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
