#pragma once

#include <string>

#include "engine/render/SmallPicture.h"

namespace game {

struct SavedCharacter;

// The picture of a record, from its Base64 text: no larger than it is shown, and one for all who have the same.
SmallPicture StoredPicture(const std::string& base64);

// Makes the picture in the record itself as small, and its frame with it.
void ShrinkPicture(SavedCharacter& character);

}  // namespace game
