#pragma once

#include <functional>
#include <string_view>

#include "engine/render/Texture.h"

namespace game {

// Keeps pictures of the game's own models from one run to the next, since it takes a while to draw them all. Another
// build of the game, or other data, has them drawn anew.
class PictureCache {
public:
    static TextureRef Get(std::string_view name, const std::function<TextureRef()>& draw);
};

}  // namespace game
