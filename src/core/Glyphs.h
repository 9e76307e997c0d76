#pragma once

#include <string_view>

#include "engine/render/Texture.h"

namespace game {

// Returns a white sign for a button, drawn with round strokes: "jump", "close", "erase" … The picture is blank for an
// unknown name.
SpriteRef Glyph(std::string_view name);

// The same with a dark rim, for signs without a panel behind them: they show on the sky and on snow as well.
SpriteRef RimmedGlyph(std::string_view name);

}  // namespace game
