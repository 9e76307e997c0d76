#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"

namespace game {

class CombatActorBase;

// Hands the objects of a player who is away to the others, so that they do not stand still, and those of one who has
// left to the host. It knows the objects that were registered with it.
//
// A player is away while he watches an ad, while his application rests, or while his pause menu is open. The others
// read it in his properties.
class TransferOwnershipManager : public NewestSingleton<TransferOwnershipManager> {
public:
    // Those that the own player may have to hand on.
    std::vector<Ref<NetworkView>> myRealtimeHandlers;

    void RegisterTrackedView(NetworkView* view);
    void RegisterActorViews(const CombatActorBase* actor);  // its own view and that of its shell

    // Hands everything on before an ad starts, and then calls one of them.
    void PrepareLocalPlayerForAd(std::function<void()> onReady, std::function<void()> onFailed);
    // He is away from now on.
    void TransferAllObjectsOwnership();
    void SetLocalApplicationSuspended(bool suspended);

    static bool IsPlayerAvailableForOwnership(const Player* player);
    static int GetPlayerOwnershipPing(const Player* player);  // milliseconds; one who does not say has the largest
    // The one nearest to the server, of those who are there; null for nobody.
    static Player* FindFallbackPlayer(int excludedActorNumber);

private:
    // By the id of the view: who held it one after the other, up to its owner now. It goes back along this chain.
    std::map<int, std::vector<int>> _temporaryOwnershipChains;
};

}  // namespace game
