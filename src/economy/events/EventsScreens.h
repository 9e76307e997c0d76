#pragma once

#include <string_view>

#include "engine/base/GameObject.h"
#include "engine/ui/Image.h"

namespace game {

// The screens of the events, for the menu and for the maps.
struct EventsScreens {
    // The reward track of the snowball event in `screen`, and the button that opens it in `row`.
    static void BuildRewardTrack(GameObject& screen, GameObject& row, bool overGame);
    // The picture of the skin or the item that an event gives; what is neither keeps its sign.
    static void ShowReward(Image& image, std::string_view id);
    // What runs now, on the home screen.
    static void BuildMenuTiles(GameObject& home);
};

}  // namespace game
