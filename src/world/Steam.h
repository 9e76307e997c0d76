#pragma once

#include "engine/base/GameObject.h"
#include "engine/base/Ref.h"

namespace game {

// Puts out the flames of a burning thing; a puff of steam rises in their place. The steam is the flames' first child,
// and from its first puff on hangs beside them.
void TurnToSteam(GameObject& flames, Ref<GameObject>& steam);

}  // namespace game
