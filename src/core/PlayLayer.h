#pragma once

#include <functional>
#include <string>

#include "engine/base/Scenes.h"

namespace game {

// Builds a part of what lies over every map while it is played: the player, his screen and what they need. Whoever
// plays alone has the scene "MainGameplay", who plays in a room "MainGameplay_Online"; PlayLayer.cpp says what only one
// of them has. Otherwise it is a SceneBuilder:
//
//     static const PlayLayer panel(310, "SpawnPanel", BuildPanel);
class PlayLayer {
public:
    PlayLayer(int order, const std::string& name, const std::function<void(Scene&)>& build);

    static bool IsInRoom(const Scene& layer) { return layer.Name() == inRooms; }
    // For smaller parts, which are built one after the other in the same place.
    static bool Has(const Scene& layer, std::string_view part) { return Has(layer.Name(), part); }

private:
    static constexpr std::string_view offline = "MainGameplay", inRooms = "MainGameplay_Online";
    static bool Has(std::string_view layer, std::string_view part);
};

}  // namespace game
