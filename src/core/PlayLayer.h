#pragma once

#include <functional>
#include <string>

#include "engine/base/Scenes.h"

namespace game {

// Builds a part of the scene that lies over every map while it is played: the player, the play screen and what they
// need. That scene is "MainGameplay" when playing alone and "MainGameplay_Online" in a room; PlayLayer.cpp lists the
// parts that only one of them has. It is used like a SceneBuilder:
//
//     static const PlayLayer panel(310, "SpawnPanel", BuildPanel);
class PlayLayer {
public:
    PlayLayer(int order, const std::string& name, const std::function<void(Scene&)>& build);

    static bool IsInRoom(const Scene& layer) { return layer.Name() == inRooms; }
    // For smaller parts that one builder makes one after the other: whether this layer has the part.
    static bool Has(const Scene& layer, std::string_view part) { return Has(layer.Name(), part); }

private:
    static constexpr std::string_view offline = "MainGameplay", inRooms = "MainGameplay_Online";
    static bool Has(std::string_view layer, std::string_view part);
};

}  // namespace game
