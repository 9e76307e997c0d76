#pragma once

#include <string>

#include "engine/base/Task.h"
#include "engine/render/SmallPicture.h"

namespace game {

struct SavedCharacter;

// Returns the picture of a record from its Base64 text. It is no larger than it is shown, and equal pictures are
// shared.
SmallPicture StoredPicture(const std::string& base64);
// Does the same without holding up the game: the picture is read in the background.
Task<SmallPicture> ReadStoredPicture(std::string base64);

// Reduces the picture in the record to `side` pixels if its text has more than `most` bytes, and fits its frame to it.
// Without these numbers the picture is as large as it can be shown.
void ShrinkPicture(SavedCharacter& character, int side = 512, size_t most = 3 << 19);

}  // namespace game
