#pragma once

#include "engine/base/GameObject.h"
#include "engine/base/Ref.h"

namespace game {

// Puts out the flames of a burning thing and shows a puff of steam in their place. If `steam` is null, it becomes the
// first child of the flames. At its first puff the steam is moved out of the flames' object.
void TurnToSteam(GameObject& flames, Ref<GameObject>& steam);

}  // namespace game
