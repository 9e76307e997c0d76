#pragma once

#include <string_view>

#include "engine/render/Texture.h"

namespace game {

// Returns a white sign for a button, drawn with round strokes: "jump", "close", "erase" … The picture is blank for an
// unknown name.
SpriteRef Glyph(std::string_view name);

}  // namespace game
