#pragma once

#include "engine/Forward.h"

namespace game::TarnwickOnline {

class StartShip_Vehicle;

// Adds the weapons of a ship. The part "Gun" of its model has the barrels. A heavily armed ship also has missiles at
// its parts "Missiles…", and a gun that heats up.
void AddShipGuns(StartShip_Vehicle& ship, bool heavilyArmed);
// Adds the turrets that guard the carrier by themselves.
void AddSentries(GameObject& carrier);

}  // namespace game::TarnwickOnline
