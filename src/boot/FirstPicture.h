#pragma once

#include <string>

namespace game {

// Shows the picture of a map that is opened without the menu, until the map can be seen.
void ShowFirstPicture(const std::string& map);

}  // namespace game
