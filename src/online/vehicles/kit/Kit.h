#pragma once

// The vehicle kit of scenes in which every device simulates its own vehicles. The classes beside this file differ from
// the common kit; the others are used as they are. No scene of the game has all of them.

#include "vehicles/ai/DriftAIControl.h"
#include "vehicles/ai/PursuitAIControl.h"
#include "vehicles/ai/RaceAIControl.h"
#include "vehicles/control/CarStateUI.h"
#include "vehicles/control/PlayerController.h"
#include "vehicles/damage/DetachableObject.h"
#include "vehicles/damage/VehicleDamageController.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/effects/CarSFX.h"
#include "vehicles/effects/CarVFX.h"
#include "vehicles/kit/BikeWheel.h"
#include "vehicles/kit/GroundDetection.h"
#include "vehicles/kit/Trailer.h"

namespace game::TrundorCOnline {

using Trundor::AIPath;
using Trundor::BikeWheel;
using Trundor::CarLighting;
using Trundor::CarSFX;
using Trundor::CarStateUI;
using Trundor::CarVFX;
using Trundor::DetachableObject;
using Trundor::DriftAIControl;
using Trundor::GroundDetection;
using Trundor::PlayerController;
using Trundor::PursuitAIControl;
using Trundor::RaceAIControl;
using Trundor::VehicleController;
using Trundor::VehicleDamageController;
using Trundor::Wheel;
using TrailerController = Trundor::Trailer;

}  // namespace game::TrundorCOnline
