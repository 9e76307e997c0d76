#pragma once

#include "engine/base/GameObject.h"

namespace game {

// The screens of the events, for the menu and for the maps.
struct EventsScreens {
    // The reward track of the snowball event in `screen`, and the button that opens it in `row`.
    static void BuildRewardTrack(GameObject& screen, GameObject& row, bool overGame);
    // What runs now, on the home screen.
    static void BuildMenuTiles(GameObject& home);
};

}  // namespace game
