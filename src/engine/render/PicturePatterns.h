#pragma once

#include <cstdint>
#include <string_view>

#include "engine/data/Word.h"
#include "engine/render/Texture.h"

namespace engine {

// A picture that goes on without a seam when it is repeated: "wood", "planks", "bricks", "tiles", "checker", "grass",
// "shingles", "gravel", "leaves", "concrete", "ribs", "tread", "stripes" or "hazard". It is light, to be multiplied
// with the colour of what wears it, and covers about a metre. All that wear the same one share it: it is not to be
// written to. Null for an unknown name.
TextureRef DrawPattern(std::string_view name, uint32_t seed = 1, int size = 256);

bool IsPattern(std::string_view name);
using PatternName = Word<IsPattern>;

}  // namespace engine
