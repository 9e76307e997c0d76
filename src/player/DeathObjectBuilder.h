#pragma once

#include "player/DeathObject.h"

namespace game {

// The player's body for where he dies, hidden until then, with a camera that looks at it.
DeathObject& BuildDeathObject();

}  // namespace game
