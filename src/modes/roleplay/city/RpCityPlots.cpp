#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// The plots that players buy and build on.
void AddPlots(GameObject&) {}

}  // namespace game::RpCity
