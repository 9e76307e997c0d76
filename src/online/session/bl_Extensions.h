#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Small helpers of the online game.
struct bl_Extensions {
    // What a player of a room has done so far stands in his properties: this adds to his "Kills". Offline nobody counts
    // them.
    static void PostKill(Player& player, int count);
    // Whether all bits of the second are set in the first.
    template <class E> static bool IsEnumFlagPresent(E value, E lookingForFlag) {
        return (int64_t(value) & int64_t(lookingForFlag)) == int64_t(lookingForFlag);
    }
};

}  // namespace game::TarnwickOnline
