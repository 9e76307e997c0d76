#pragma once

#include "vehicles/CarController.h"

namespace game::Trundor {

// A car with two wheels.
class BikeController : public CarController {};

}  // namespace game::Trundor
