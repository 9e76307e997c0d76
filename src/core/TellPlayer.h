#pragma once

#include <string_view>

namespace game {

// One line that the player reads wherever he is: on a map, in the menu, over windows. What comes before there is a
// screen waits for one, several lines come one after the other, and one that shows or waits isn't repeated. The log
// keeps them all. Main thread only.
void TellPlayer(std::string_view text);

}  // namespace game
