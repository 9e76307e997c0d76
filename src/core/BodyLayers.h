#pragma once

#include "core/Layers.h"

namespace game::Layer {

// Where things, people and monsters are felt. Who was knocked over is where his limbs are.
inline constexpr uint32_t Bodies = Mask(GravyGunObject, Enemy, Ragdoll);
constexpr bool IsBody(int layer) { return Bodies >> layer & 1; }

}  // namespace game::Layer
