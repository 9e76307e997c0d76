#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/render/Model.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

// Draws the portrait of a picture monster from a description such as "angry cat, green eyes, red scarf".
// assets/catalogue/README.md lists the words; details that they leave open are derived from the words and the seed.
// Returns frames to show one after the other; the first one is the face at rest.
std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size = 256);
// Draws only the face at rest, which takes a third of the time.
TextureRef DrawFaceAtRest(uint32_t seed, std::string_view words, int size = 256);

// Builds the body of a picture monster on an object: a frame on two short feet, "LeftLeg" and "RightLeg". The picture
// faces along z; if it is not square, its middle is shown. `frame` is a model with an empty part "Picture".
SpriteRenderer& BuildPictureMonster(const TextureRef& picture, GameObject& object, const ModelOptions& options = {},
                                    std::string_view frame = "picture-monster");

}  // namespace game
