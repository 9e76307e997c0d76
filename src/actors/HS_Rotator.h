#pragma once

#include "engine/base/Component.h"

namespace game {

// A part that turns for as long as its actor lives.
class HS_Rotator : public Component {
public:
    Vector3 degreesPerSecond{0, 90, 0};

    void Update() override;
};

}  // namespace game
