#pragma once

#include <string>
#include <vector>

#include "catalogue/SavedCharacter.h"
#include "engine/data/Stored.h"

namespace game::TarnwickOnline {

// Returns the files of the characters that the player has made in the editor for the online game. The spawn panel
// offers them with all others while he is in no room.
std::vector<Files::Path> FighterFiles();

// Reads a character from a file of this editor or of the usual one, as ReadRecord does. Also works in the background.
Found ReadOwnCharacter(const Files::Path& file, SavedCharacter& character, std::string& problem);

}  // namespace game::TarnwickOnline
