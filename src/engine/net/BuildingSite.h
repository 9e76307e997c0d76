#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

namespace engine {

class NetworkView;

// Holds back the room's messages for a view whose object is not complete yet. While a BuildingSite exists they wait,
// except those that destroy the object or give it a new owner:
//
//     const BuildingSite site(View());
//     const Task<> turn = site.Turn(objects);
//     co_await turn;
class BuildingSite {
public:
    explicit BuildingSite(NetworkView& view);
    ~BuildingSite();
    BuildingSite(const BuildingSite&) = delete;

    // Waits until `objects` more objects may be built on this device. Objects of other players are built over several
    // frames, the players in turn, so that the game does not stop; those of this player may be built at once.
    Task<> Turn(int objects) const;

    // Whether another player has placed an object with this view that this device hasn't begun to build yet.
    static bool IsPlanned(int view);

private:
    Ref<NetworkView> view;
};

// Number of objects in a tree, `root` included.
int ObjectsIn(const GameObject& root);

}  // namespace engine
