#pragma once

#include <string>
#include <utility>
#include <vector>

#include "catalogue/SavedCharacter.h"

namespace game::TarnwickOnline {

// What the player has made in the editor for the online game: its files, and each as a character of the catalogue's
// parts, but for the files that are `known`. So the spawn panel offers it like all others while he is in no room.
std::vector<std::pair<std::string, SavedCharacter>> OwnFighters(const std::vector<std::string>& known = {});

}  // namespace game::TarnwickOnline
