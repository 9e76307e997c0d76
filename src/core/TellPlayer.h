#pragma once

#include <string_view>

namespace game {

// Shows the player one line of text wherever he is: on a map, in the menu, over windows. Lines wait until there is a
// screen and come one after the other; a line that is shown or waits already isn't repeated. All of them are logged.
// Call it only on the main thread.
void TellPlayer(std::string_view text);

}  // namespace game
