#pragma once

#include "player/DeathObject.h"

namespace game {

// Builds the player's dead body, hidden until the player dies, with a camera that looks at it.
DeathObject& BuildDeathObject();

}  // namespace game
