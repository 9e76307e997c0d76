#pragma once

#include "engine/Forward.h"

namespace game::TarnwickOnline {

class StartShip_Vehicle;

// What ships and the carrier shoot with. The part "Gun" of a ship's model has the barrels; a heavily armed one also has
// missiles at its parts "Missiles…", and a gun that heats up.
void AddShipGuns(StartShip_Vehicle& ship, bool heavilyArmed);
// The turrets that guard the carrier by themselves.
void AddSentries(GameObject& carrier);

}  // namespace game::TarnwickOnline
