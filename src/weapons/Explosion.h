#pragma once

#include "engine/base/GameObject.h"

namespace game {

// Adds flames with a bang as an inactive child. Switch it on to make it explode. Within `loud` metres the sound has its
// full volume.
GameObject& AddExplosion(GameObject& parent, const char* name, float loud, Vector3 place = {});

}  // namespace game
