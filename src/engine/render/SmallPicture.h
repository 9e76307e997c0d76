#pragma once

#include "engine/render/Texture.h"

namespace engine {

// A picture that was read no larger than it is needed, however large it is in its file: a photo of 50 million pixels
// never takes the memory for them. A photo is upright however the camera was held.
struct SmallPicture {
    TextureRef texture;  // null for bytes that are no PNG or JPEG file
    Vector2 whole;       // pixels of the file's, as upright

    static SmallPicture FromBytes(std::span<const uint8_t> bytes, int side);  // pixels of the longer side
};

}  // namespace engine
