#pragma once

#include "engine/base/GameObject.h"

namespace game {

// What all in a room see of the powers of an avatar's skin, and what it strikes with.
void AddPowerEffects(GameObject& avatar);

}  // namespace game
