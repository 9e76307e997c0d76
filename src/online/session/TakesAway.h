#pragma once

#include <initializer_list>

namespace game {

// Methods that take a thing out of the world and that everybody may call: a class says so beside its table of methods.
// The server counts how many things of others somebody takes away, so that nobody clears the map. What weapons do is
// free: a bomb kills a whole crowd.
//
//     static const TakesAway calls{"DestroyMe"};
struct TakesAway {
    TakesAway(std::initializer_list<const char*> methods);
};

}  // namespace game
