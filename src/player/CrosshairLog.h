#pragma once

#include "engine/base/GameObject.h"

namespace game {

// For developers: writes down what a crosshair is drawn with.
class CrosshairLog {
public:
    static void LogCrosshairInfo(const GameObject& crosshair);
};

}  // namespace game
