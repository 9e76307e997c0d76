#pragma once

#include <set>
#include <string>

namespace game {

// The scenes of all maps that the game has, for rooms and for who plays alone.
const std::set<std::string>& MapScenes();

}  // namespace game
