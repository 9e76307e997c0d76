#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Adds the guns on the train's platform car. Rooms don't have them.
void AddTrainGuns(GameObject& platform);
// Adds the player's controls for such a gun: the area for looking round, the trigger, the ammunition, and the button
// with which he takes the gun.
void AddTrainGunControls(GameObject& screen);

}  // namespace game
