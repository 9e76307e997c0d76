#pragma once

#include "engine/render/Model.h"
#include "vehicles/CarController.h"
#include "vehicles/Handling.h"

namespace game {

// Adds the sounds and looks that a vehicle has besides its model: engine, tyres, exhaust, lamps. The lamps are where
// the model has something that glows.
void AddEffects(Trundor::CarController& car, const Handling& handling, std::string_view model);
// Adds only the lamps.
void AddLamps(GameObject& root, const Model& model, const Bounds& bounds);

}  // namespace game
