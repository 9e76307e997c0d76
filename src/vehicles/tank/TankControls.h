#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game {

namespace Trundor {
class GameController;
}

// The stick and the fire button of a tank. `shown` gets what appears with vehicles.
void AddTankControls(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles);

}  // namespace game
