#pragma once

#include <string>
#include <utility>
#include <vector>

#include "content/SavedCharacter.h"

namespace game::TarnwickOnline {

// What the player has made in the editor for the online game: its files, and each as a character of the catalogue's
// parts. So the spawn panel offers it like all others while he is in no room.
std::vector<std::pair<std::string, SavedCharacter>> OwnFighters();

}  // namespace game::TarnwickOnline
