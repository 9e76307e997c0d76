#pragma once

#include "engine/math/Vector.h"

namespace game {

// Tells whether a point of the screen is where the player steers a vehicle's camera.
class PointerLocation {
public:
    bool IsPointerOverCameraControlArea(Vector2 position) const;  // the right half; everywhere on a computer
    bool IsPointerOverUI(Vector2 position) const;
};

}  // namespace game
