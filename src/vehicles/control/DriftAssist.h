#pragma once

#include "vehicles/kit/Car.h"

namespace game::Trundor {

// The common part of the on-screen steering controls: they steer the same car, and counter-steer in a drift.
struct DriftAssist {
    Ref<Car> TargetCar;  // null: the player's car

    Car* SteeredCar() const;
    float Angle() const;  // degrees of the drift to steer into; 0 while no help is needed
};

}  // namespace game::Trundor
