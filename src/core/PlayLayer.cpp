#include "core/PlayLayer.h"

#include <algorithm>

namespace game {

namespace {

// All other parts stand in both scenes.
constexpr std::string_view onlyOffline[] = {
    // His body and what only it can hold or become. In a room he has an avatar.
    "Player",
    "Kick",
    "Spells",
    "Blocks",
    "Forms",
    "FreeCamera",
    "Arms",  // the buttons to aim, reload, strike, kick, crouch …
    "Corpse",
    // What changes the map of one player alone.
    "Anomalies",
    "Saves",
    "Presets",
    "Spawner",
    "Cloud",
    "ModEditor",
    // A room goes on without him.
    "Pause",
    "Guides",
    "PvpArena",
};
constexpr std::string_view onlyInRooms[] = {
    "Match",
    "Match Screen",
    "Match Rounds",
    "Match Boards",
    "Construction Kit",
    "Fire of Others",
    "Night of Giant Pits",
    "Simple Actors",
    "NetDebug",
    "First Object",
    "Police",
    // Offline they are in the menu.
    "Downloads",
};

}  // namespace

bool PlayLayer::Has(std::string_view layer, std::string_view part) {
    return layer == inRooms ? !std::ranges::count(onlyOffline, part) : !std::ranges::count(onlyInRooms, part);
}

PlayLayer::PlayLayer(int order, const std::string& name, const std::function<void(Scene&)>& build) {
    for (const std::string_view layer : {offline, inRooms})
        if (Has(layer, name)) SceneBuilder(std::string(layer), order, name, build);
}

}  // namespace game
