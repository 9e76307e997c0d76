#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"

namespace game {

class CombatActorBase;

// Hands the objects of a player who is away to the others, so that they do not stand still. It knows the objects that
// were registered with it.
class TransferOwnershipManager : public NewestSingleton<TransferOwnershipManager> {
public:
    std::vector<Ref<NetworkView>> myRealtimeHandlers;

    void RegisterTrackedView(NetworkView* view);
    void RegisterActorViews(const CombatActorBase* actor);  // its own view and that of its shell
};

}  // namespace game
