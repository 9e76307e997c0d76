#pragma once

#include <string>

namespace game {

// Shows the picture of a map that opens without a way through the menu. It goes once the map is seen.
void ShowFirstPicture(const std::string& map);

}  // namespace game
