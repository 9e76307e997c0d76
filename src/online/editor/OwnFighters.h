#pragma once

#include <string>
#include <utility>
#include <vector>

#include "catalogue/SavedCharacter.h"

namespace game::TarnwickOnline {

// Returns the characters that the player has made in the editor for the online game, each with the path of its file,
// and leaves out the files in `known`. The spawn panel offers them with all others while he is in no room.
std::vector<std::pair<std::string, SavedCharacter>> OwnFighters(const std::vector<std::string>& known = {});

}  // namespace game::TarnwickOnline
