#pragma once

#include "engine/Forward.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Makes an object an explosion that is seen and heard from the moment it is switched on: fire, a bang and a flash of
// light. It takes itself away afterwards. `size` 1 suits a hand grenade.
void BuildFireball(GameObject& object, float size = 1);

// The burnt patch that it leaves on the ground below, so many metres wide.
void AddBurntPatch(GameObject& object, float width);

}  // namespace game::Ombrevo::Kestrune::Legacy
