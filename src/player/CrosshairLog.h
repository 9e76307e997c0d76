#pragma once

// Nothing in the game uses this class.

#include "engine/base/GameObject.h"

namespace game {

// For developers: logs the sprites, images and materials that a crosshair is drawn with.
class CrosshairLog {
public:
    static void LogCrosshairInfo(const GameObject& crosshair);
};

}  // namespace game
