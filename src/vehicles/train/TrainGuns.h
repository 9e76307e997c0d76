#pragma once

#include "engine/base/GameObject.h"

namespace game {

// The guns on the train's platform car, for play without a room.
void AddTrainGuns(GameObject& platform);
// What the player has on the screen at such a gun: where he looks round, the trigger and what is left to fire; and the
// button that leads to it.
void AddTrainGunControls(GameObject& screen);

}  // namespace game
