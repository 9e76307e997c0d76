#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game::Trundor {

// Adds the driving controls to the play screen, and the controller that gives vehicles to the player. `shown` gets the
// objects that are shown only in vehicles.
void AddCarControls(GameObject& screen, std::vector<Ref<GameObject>>& shown);

}  // namespace game::Trundor
