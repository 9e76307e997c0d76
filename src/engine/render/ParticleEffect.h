#pragma once

#include <string_view>

#include "engine/render/ParticleSystem.h"

namespace engine {

// Gives an object an effect from assets/effects ("explosion", "fire"): one or several particle systems, the first on
// the object itself, which plays and stops them all. Unless it says otherwise in its file it begins when it is enabled.
// Things fly upwards along y or, for what leaves a barrel or a hose, along z.
ParticleSystem& BuildEffect(std::string_view name, GameObject& object);

}  // namespace engine
