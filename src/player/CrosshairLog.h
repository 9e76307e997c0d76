#pragma once

// No scene of the game has it.

#include "engine/base/GameObject.h"

namespace game {

// For developers: writes down what a crosshair is drawn with.
class CrosshairLog {
public:
    static void LogCrosshairInfo(const GameObject& crosshair);
};

}  // namespace game
