#pragma once

#include <string_view>

#include "engine/base/GameObject.h"
#include "engine/ui/Image.h"

namespace game {

// Builds the screens of the seasonal events, for the menu and for maps.
struct EventsScreens {
    // Builds the reward track of the snowball event in `screen`, and the button that opens it in `row`.
    static void BuildRewardTrack(GameObject& screen, GameObject& row, bool overGame);
    // Shows the picture of the skin or catalogue item that an event gives. For any other id the image keeps its sign.
    static void ShowReward(Image& image, std::string_view id);
    // Builds the tiles that show the current events on the home screen.
    static void BuildMenuTiles(GameObject& home);
};

}  // namespace game
