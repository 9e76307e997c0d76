#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Everything on the screen that flies a craft: stick, look area, boost, rolling, fire, and an artificial horizon.
GameObject& AddCraftControls(GameObject& screen);

}  // namespace game
