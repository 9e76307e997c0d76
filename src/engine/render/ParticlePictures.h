#pragma once

#include "engine/render/Material.h"

namespace engine {

// Materials of particles that face the viewer.

// A small lumpy cloud, lit from above, for smoke, steam and dust. If it shines, it is the fire of an explosion.
MaterialRef PuffMaterial(bool shines);
// A tongue of fire, redder towards its rim.
MaterialRef FlameMaterial();
// A light without an edge, for magic sparks, ball lightning and the flame of a jet.
MaterialRef GlowMaterial();

}  // namespace engine
