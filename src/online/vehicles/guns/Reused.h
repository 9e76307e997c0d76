#pragma once

#include "engine/Forward.h"

namespace game::DraxumCOnline::Orvennic {

// Returns an inactive copy of a template, for shots, explosions and the like. Switch the copy off when it is no longer
// needed: it is then used again, so that a fight makes no new objects.
GameObject& TakeReused(const GameObject& original);

}  // namespace game::DraxumCOnline::Orvennic
