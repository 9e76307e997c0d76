#pragma once

#include "vehicles/control/CarStateUI.h"

namespace game::Trundor {

// Builds the dashboard, with a canvas of its own, as a part of the player's object.
CarStateUI& AddDashboard(Transform& content);

}  // namespace game::Trundor
