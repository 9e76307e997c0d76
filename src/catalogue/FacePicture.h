#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/render/Model.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

// The painted portrait of a picture monster, from the words that assets/catalogue/README.md lists ("angry cat, green
// eyes, red scarf"). What they leave open follows from them and the seed. Answers frames that are shown one after the
// other: first the face at rest.
std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size = 256);
// Only the face at rest, in a third of the time.
TextureRef DrawFaceAtRest(uint32_t seed, std::string_view words, int size = 256);

// Gives an object the body of a picture monster: a frame on two short feet, with "LeftLeg" and "RightLeg" to walk on.
// The picture in it looks along z; of one that is not square the middle is shown. `frame` is a model with an empty part
// "Picture" for it.
SpriteRenderer& BuildPictureMonster(const TextureRef& picture, GameObject& object, const ModelOptions& options = {},
                                    std::string_view frame = "picture-monster");

}  // namespace game
