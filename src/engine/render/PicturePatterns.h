#pragma once

#include <cstdint>
#include <string_view>

#include "engine/render/Texture.h"

namespace engine {

// Pictures that go on without a seam when they are repeated: "wood", "bricks", "tiles", "checker", "grass", "stone",
// "planks". They are light, to be multiplied with the colour of what wears them. Null for an unknown name.
TextureRef DrawPattern(std::string_view name, uint32_t seed = 1, int size = 256);

// The soft round ground of an icon.
TextureRef DrawIconGround(Color color, int size = 128);

}  // namespace engine
