#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// The plots on which bought houses rise.
void AddHouses(GameObject&) {}

}  // namespace game::RpCity
