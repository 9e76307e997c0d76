#pragma once

namespace game::Trundor {

// The driver's use of pedals and wheel, written by a player's input reader or a computer driver. The car reads it in
// every physics step and never asks an input device itself.
class ICarControl {
public:
    float Acceleration = 0;  // throttle, 0 to 1
    float BrakeReverse = 0;  // brake, 0 to 1; when the car stands it drives backwards
    float Horizontal = 0;    // -1 to 1, positive to the right
    float Pitch = 0;         // the rider leans forward (1) or back (-1)
    bool HandBrake = false;
    bool Boost = false;

    virtual ~ICarControl() = default;
};

}  // namespace game::Trundor
