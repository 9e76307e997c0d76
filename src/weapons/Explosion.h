#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Flames and a bang, as an inactive child: whoever bursts switches it on. It is heard best within `loud` metres.
GameObject& AddExplosion(GameObject& parent, const char* name, float loud, Vector3 place = {});

}  // namespace game
