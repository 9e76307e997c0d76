#pragma once

#include "engine/Forward.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Turns an object into an explosion with fire, a bang and a flash of light. It starts when the object is switched on,
// and removes the object afterwards. `size` 1 suits a hand grenade.
void BuildFireball(GameObject& object, float size = 1);

// Adds a burnt patch on the ground below. `width` is in metres.
void AddBurntPatch(GameObject& object, float width);

}  // namespace game::Ombrevo::Kestrune::Legacy
