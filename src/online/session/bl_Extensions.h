#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// What a player of a room has done so far stands in his properties.
struct bl_Extensions {
    static void PostKill(Player& player, int count);  // adds to his "Kills"
};

}  // namespace game::TarnwickOnline
