#pragma once

#include "engine/data/Files.h"

namespace game {

// Where the player gives characters other proportions.
class CharacterEditor {
public:
    static Files::Path SavePath() { return Files::Root() / "CharactersBoneAdjustment"; }
};

}  // namespace game
