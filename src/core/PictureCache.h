#pragma once

#include <functional>
#include <string_view>

#include "engine/render/Texture.h"

namespace game {

// Keeps pictures of the game's own models on the disk, since drawing all of them takes a while. They are drawn anew
// when the game was built again or its data has changed.
class PictureCache {
public:
    static TextureRef Get(std::string_view name, const std::function<TextureRef()>& draw);
    // The same for square pictures, without holding up the game. The picture is loaded when it is first shown. If the
    // cache doesn't have it yet, it is blank at first and drawn in one of the next frames.
    static TextureRef GetSoon(std::string_view name, int side, std::function<TextureRef()> draw);
    // Draws at once all pictures that wait for a later frame. Returns whether there were any.
    static bool DrawWaiting();
};

}  // namespace game
