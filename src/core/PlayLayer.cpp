#include "core/PlayLayer.h"

#include <algorithm>

namespace game {

namespace {

// Parts that are in neither list stand in both scenes.
constexpr std::string_view onlyOffline[] = {
    // The player's body and what only this body can hold or become. In a room the player has an avatar instead.
    "Player",
    "Kick",
    "Spells",
    "Blocks",
    "Forms",
    "FreeCamera",
    "Arms",  // the buttons to aim, reload, strike, kick, crouch …
    "Corpse",
    // Parts that change the map, which is possible only when playing alone.
    "Anomalies",
    "Saves",
    "Presets",
    "Spawner",
    "Cloud",
    "ModEditor",
    // Parts that stop the game or take the player out of it; a room goes on without him.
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
    "Police",
    // Offline the downloads are in the menu.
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
