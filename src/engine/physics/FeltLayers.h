#pragma once

#include <cstdint>

#include "engine/base/Static.h"

namespace engine {

// Layers, as bits, whose things are only felt. They rest on what stands still and hear of whom they touch, but they and
// what moves don't push each other.
inline Static<uint32_t> feltLayers;

}  // namespace engine
