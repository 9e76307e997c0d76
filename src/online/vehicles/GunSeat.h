#pragma once

#include "core/GameObjectType.h"
#include "engine/base/GameObject.h"

namespace game {

// Gives the car or tank of the catalogue that has one its second gun, with a seat for the gunner as the next one to be
// taken. Others stay as they are.
void AddGunSeat(GameObject& root, GameObjectType type);

}  // namespace game
