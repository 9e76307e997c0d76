#pragma once

#include <optional>
#include <string_view>

#include "engine/data/Word.h"
#include "engine/math/Color.h"

namespace engine {

// The colours that everything in the game is made of, by name: cream, white, grey, dark, navy, red, orange, yellow,
// teal, blue, purple, pink, green, grass, wood, skin, glass. Each "+" behind a name makes it lighter, each "-" darker:
// "red-", "wood++". "#E4572E" is a colour of its own. Nothing for an unknown name.
std::optional<Color> PaletteColor(std::string_view name);
using ColorName = Word<PaletteColor>;

// A colour, lighter by this many steps or, below 0, darker.
Color Shade(Color color, int steps);

}  // namespace engine
