#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Adds what a skin's power needs on an avatar in a room: the effects that all players see, and the blast.
void AddPowerEffects(GameObject& avatar);

}  // namespace game
