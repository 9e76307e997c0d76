#pragma once

// No scene of the game has this component.

#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

// A wheel between forks. The forks move it; it only turns.
class BikeWheel : public Wheel {
public:
    float CurrentRotateAngle = 0;  // degrees

    void MoveObject(Vector3 offset) override;
    void Update() override;
};

}  // namespace game::Trundor
