#pragma once

#include <cstdint>

#include "engine/base/Static.h"

namespace engine {

// Layers, as bits, whose things are only felt. They rest on what stands still, and their contacts are reported, but
// they neither push moving bodies nor are pushed by them.
inline Static<uint32_t> feltLayers;

}  // namespace engine
