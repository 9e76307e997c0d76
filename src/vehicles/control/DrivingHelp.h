#pragma once

#include "engine/base/GameObject.h"

namespace game::Trundor {

// Adds the panel that F1 shows to a driver with a keyboard: his keys, the choice of a gamepad, and the settings for
// quality and frame rate.
void AddDrivingHelp(GameObject& controls);

}  // namespace game::Trundor
