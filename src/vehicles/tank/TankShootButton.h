#pragma once

#include "player/ShootButton.h"

namespace game {

// The fire button of a tank.
class TankShootButton : public ShootButton {};

}  // namespace game
