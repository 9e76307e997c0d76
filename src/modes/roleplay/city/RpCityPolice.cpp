#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// The prison, and the cars before the police station.
void AddPolice(GameObject&) {}

}  // namespace game::RpCity
