#pragma once

#include "vehicles/RoomVehicle.h"
#include "vehicles/kit/Trailer.h"

namespace game::Trundor {

class TrailerController : public RoomVehicle<Trailer> {};

}  // namespace game::Trundor
