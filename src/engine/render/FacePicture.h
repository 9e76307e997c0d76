#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/render/Model.h"
#include "engine/render/SpriteRenderer.h"

namespace engine {

// The painted face of a picture monster. Words say what it is like ("angry banana", "sad cow hat"); the seed decides
// the rest, so that no two look alike. Answers frames that are shown one after the other: first the face at rest.
std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size = 256);

// Gives an object the body of a picture monster: a frame on two short feet, with "LeftLeg" and "RightLeg" to walk on.
// The picture in it looks along z; of one that is not square the middle is shown.
SpriteRenderer& BuildPictureMonster(const TextureRef& picture, GameObject& object, const ModelOptions& options = {});

}  // namespace engine
