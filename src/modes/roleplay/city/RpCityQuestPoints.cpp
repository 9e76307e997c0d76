#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// Restaurants, bus routes and buses.
void AddQuestPoints(GameObject&) {}

}  // namespace game::RpCity
