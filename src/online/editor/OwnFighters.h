#pragma once

#include <string>
#include <vector>

#include "catalogue/SavedCharacter.h"
#include "engine/data/Stored.h"

namespace game::TarnwickOnline {

// Returns the files of the characters that the player has made in the editor for the online game. The spawn panel
// offers them with all others while he is in no room.
std::vector<Files::Path> FighterFiles();

// Reads a character that the player has made in this editor or in the one for single-player maps, as ReadRecord does.
// Can be called on any thread.
Found ReadOwnCharacter(const Files::Path& file, SavedCharacter& character, std::string& problem);

}  // namespace game::TarnwickOnline
