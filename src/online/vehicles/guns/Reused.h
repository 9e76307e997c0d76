#pragma once

#include "engine/Forward.h"

namespace game::DraxumCOnline::Orvennic {

// A copy of a template for shots, explosions and the like, switched off. Whoever is done with it switches it off again,
// and it serves anew: a fight makes no new objects.
GameObject& TakeReused(const GameObject& original);

}  // namespace game::DraxumCOnline::Orvennic
