#pragma once

#include <string>
#include <string_view>

#include "player/ButtonUI.h"

namespace game {

// A button of its own over the play screen, for something in the map that one uses when one stands before it. It is
// hidden at first. Its label is the child "Label".
ButtonUI& MakeUseButton(std::string name, std::string_view glyph, std::string_view text, std::string_view key = "E");

}  // namespace game
