#pragma once

#include <string>
#include <vector>

namespace game {

// A map for playing alone. The maps for rooms are in online/lobby/Configuration.h.
struct MenuMap {
    std::string Name;
    std::string Id;  // name of its scene
    bool IsNew = false;
};

// All of these maps, in the order of the main menu.
const std::vector<MenuMap>& MenuMaps();

}  // namespace game
