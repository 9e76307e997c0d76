#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// What belongs to professions.
void AddRoles(GameObject&) {}

}  // namespace game::RpCity
