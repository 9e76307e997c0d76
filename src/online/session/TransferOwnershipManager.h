#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"

namespace game {

class CombatActorBase;

// Hands the objects of a player who is away to the others, so that they do not stand still. It knows the objects that
// were registered with it.
class TransferOwnershipManager : public Component {
public:
    static TransferOwnershipManager* Instance() { return instance->Get(); }  // the newest

    std::vector<Ref<NetworkView>> myRealtimeHandlers;

    void RegisterTrackedView(NetworkView* view);
    void RegisterActorViews(const CombatActorBase* actor);  // its own view and that of its shell

    void Wake() override { instance = Ref<TransferOwnershipManager>(this); }

private:
    static inline Static<Ref<TransferOwnershipManager>> instance;
};

}  // namespace game
