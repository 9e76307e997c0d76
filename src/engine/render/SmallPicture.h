#pragma once

#include "engine/render/Texture.h"

namespace engine {

// A picture that is read from a file at a reduced size, so that a photo of 50 million pixels never takes the memory for
// them. Photos come out upright, however the camera was held.
struct SmallPicture {
    TextureRef texture;  // null if the bytes are no PNG or JPEG file
    Vector2 whole;       // size of the picture in the file, in pixels, as upright

    // `side`: pixels wanted for the longer side. Pictures with more than `mostPixels` aren't read, as a file of a few
    // kilobytes can claim any number; without it the limit is more than any camera takes.
    static SmallPicture FromBytes(std::span<const uint8_t> bytes, int side, uint64_t mostPixels = 1 << 28);
};

}  // namespace engine
