#pragma once

#include <set>
#include <string>

namespace game {

// Names of the scenes of all maps, both for rooms and for playing alone.
const std::set<std::string>& MapScenes();

}  // namespace game
