#include "online/session/TransferOwnershipManager.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "online/session/RealtimeAssetBundleHandler.h"

namespace game {

void TransferOwnershipManager::RegisterTrackedView(NetworkView* view) {
    if (view && std::ranges::find(myRealtimeHandlers, view) == myRealtimeHandlers.end())
        myRealtimeHandlers.emplace_back(view);
}

void TransferOwnershipManager::RegisterActorViews(const CombatActorBase* actor) {
    if (!actor) return;
    RegisterTrackedView(actor->GetComponent<NetworkView>());
    if (const auto* shell = actor->GetComponentInParent<RealtimeAssetBundleHandler>(true))
        RegisterTrackedView(shell->GetComponent<NetworkView>());
}

}  // namespace game
