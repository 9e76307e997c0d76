#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game {

namespace Trundor {
class GameController;
}

// Adds the stick and the fire button of a tank. `shown` gets the objects that are shown only in vehicles.
void AddTankControls(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles);

}  // namespace game
