#pragma once

#include "engine/render/Material.h"

namespace engine {

// Pictures of particles that face the viewer and stand upright.

// A small lumpy cloud, lit from above: smoke, steam and dust and, where it shines, the fire of a blast.
MaterialRef PuffMaterial(bool shines);
// A tongue of fire, redder towards its rim.
MaterialRef FlameMaterial();
// A light without an edge: sparks of magic, balls of lightning, the flame of a jet.
MaterialRef GlowMaterial();

}  // namespace engine
