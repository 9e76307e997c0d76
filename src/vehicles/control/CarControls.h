#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game::Trundor {

// Adds the driving controls to the play screen, and the controller that hands vehicles to the player. `shown` gets what
// belongs to vehicles alone.
void AddCarControls(GameObject& screen, std::vector<Ref<GameObject>>& shown);

}  // namespace game::Trundor
