#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

namespace engine {

class NetworkView;

// For an object that is put together later than its view appears. While this lives, the messages of the room for the
// view wait, except those that destroy it or pass it on:
//
//     const BuildingSite site(View());
//     const Task<> turn = site.Turn(objects);
//     co_await turn;
class BuildingSite {
public:
    explicit BuildingSite(NetworkView& view);
    ~BuildingSite();
    BuildingSite(const BuildingSite&) = delete;

    // Until so many objects may be built here. What others place in a room is built over several frames, the players in
    // turn, so that nobody's game stands still; what this player places comes at once.
    Task<> Turn(int objects) const;

private:
    Ref<NetworkView> view;
};

// How many objects there are in a tree.
int ObjectsIn(const GameObject& root);

}  // namespace engine
