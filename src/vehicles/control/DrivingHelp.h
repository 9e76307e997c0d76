#pragma once

#include "engine/base/GameObject.h"

namespace game::Trundor {

// What F1 shows a driver with a keyboard: his keys, and how the picture is drawn.
void AddDrivingHelp(GameObject& controls);

}  // namespace game::Trundor
