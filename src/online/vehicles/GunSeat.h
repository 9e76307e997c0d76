#pragma once

#include "core/GameObjectType.h"
#include "engine/base/GameObject.h"

namespace game {

// Adds a gun, with a seat for its gunner, to the few cars and tanks of the catalogue that have a second one. The seat
// is taken after the others. Other vehicles stay as they are.
void AddGunSeat(GameObject& root, GameObjectType type);

}  // namespace game
