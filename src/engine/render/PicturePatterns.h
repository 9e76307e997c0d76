#pragma once

#include <cstdint>
#include <string_view>

#include "engine/data/Word.h"
#include "engine/render/Texture.h"

namespace engine {

// Returns a pattern that can be repeated without a seam: "wood", "planks", "bricks", "tiles", "checker", "grass",
// "shingles", "gravel", "leaves", "concrete", "ribs", "tread", "stripes" or "hazard". It is light, to be multiplied
// with a surface's colour, and covers about a metre. Equal calls return the same picture, so don't write to it. Returns
// null for an unknown name.
TextureRef DrawPattern(std::string_view name, uint32_t seed = 1, int size = 256);

bool IsPattern(std::string_view name);
using PatternName = Word<IsPattern>;

}  // namespace engine
