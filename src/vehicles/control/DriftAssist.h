#pragma once

#include "vehicles/kit/Car.h"

namespace game::Trundor {

// What the on-screen steering controls have in common: whose car they steer, and that they counter-steer in a drift.
struct DriftAssist {
    Ref<Car> TargetCar;  // none: the player's car

    Car* SteeredCar() const;
    float Angle() const;  // degrees of the drift to steer into; 0 while it doesn't help
};

}  // namespace game::Trundor
