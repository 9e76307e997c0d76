#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// The cash machines.
void AddCashMachines(GameObject&) {}

}  // namespace game::RpCity
