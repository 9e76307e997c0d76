#pragma once

#include "engine/render/Texture.h"

namespace engine {

// A picture that is read from a file at a reduced size, so that a photo of 50 million pixels never takes the memory for
// them. Photos come out upright, however the camera was held.
struct SmallPicture {
    TextureRef texture;  // null if the bytes are no PNG or JPEG file
    Vector2 whole;       // size of the picture in the file, in pixels, as upright

    // `side`: pixels wanted for the longer side
    static SmallPicture FromBytes(std::span<const uint8_t> bytes, int side);
};

}  // namespace engine
