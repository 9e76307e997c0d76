#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"

namespace game::TarnwickOnline {

// Knows what this player simulates in a room, to hand it to others when he is away.
class TransferOwnershipManager : public Component {
public:
    static TransferOwnershipManager* Instance() { return instance->Get(); }

    std::vector<Ref<NetworkView>> myRealtimeHandlers;

    void RegisterTrackedView(NetworkView* view) {
        if (view && std::ranges::count(myRealtimeHandlers, Ref<NetworkView>(*view)) == 0)
            myRealtimeHandlers.emplace_back(*view);
    }

    void Wake() override { instance = Ref<TransferOwnershipManager>(this); }

private:
    static inline Static<Ref<TransferOwnershipManager>> instance;
};

}  // namespace game::TarnwickOnline
