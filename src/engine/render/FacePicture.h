#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

class GameObject;

// The painted face of a picture monster. Words say what it is like ("angry banana", "sad cow hat"); the seed decides
// the rest, so that no two look alike. Answers frames that are shown one after the other: first the face at rest.
std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size = 256);

}  // namespace engine
