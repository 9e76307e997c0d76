#pragma once

#include <string>
#include <vector>

namespace game {

// A map that one plays alone. Those of rooms are in online/lobby/Configuration.h.
struct MenuMap {
    std::string Name;
    std::string Id;  // its scene
    bool IsNew = false;
};

// In the order of the main menu.
const std::vector<MenuMap>& MenuMaps();

}  // namespace game
