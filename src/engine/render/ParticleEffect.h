#pragma once

#include <string_view>

#include "engine/render/ParticleSystem.h"

namespace engine {

// Gives an object an effect from assets/effects ("explosion", "fire"): one or several particle systems, the first on
// the object itself, which plays and stops them all. The effect begins when it is enabled, unless its file has "waits".
// Particles fly upwards along y or, where the file has "forwards" (barrels, hoses), along z.
ParticleSystem& BuildEffect(std::string_view name, GameObject& object);

}  // namespace engine
