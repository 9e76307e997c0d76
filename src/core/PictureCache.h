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
    // The same without holding up the game, for square pictures: nothing happens before it is first shown. One that
    // nobody has kept is blank then, and drawn in one of the next frames.
    static TextureRef GetSoon(std::string_view name, int side, std::function<TextureRef()> draw);
    // Draws at once whatever waits for a later frame. Answers whether there was anything.
    static bool DrawWaiting();
};

}  // namespace game
