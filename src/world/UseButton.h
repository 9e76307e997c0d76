#pragma once

#include <string>
#include <string_view>

#include "player/ButtonUI.h"

namespace game {

// Makes a button over the play screen, for something in the map that the player can use when he stands in front of it.
// The button is hidden at first. Its text is the child "Label".
ButtonUI& MakeUseButton(std::string name, std::string_view glyph, std::string_view text, std::string_view key = "E");

}  // namespace game
