#pragma once

#include <optional>
#include <string_view>

#include "engine/data/Word.h"
#include "engine/math/Color.h"

namespace engine {

// Returns a colour of the palette that everything in the game uses: cream, white, grey, dark, navy, red, orange,
// yellow, teal, blue, purple, pink, green, grass, wood, skin, glass. Each "+" behind the name makes it lighter, each
// "-" darker: "red-", "wood++". "#E4572E" is a colour by its hex value. Returns nothing for an unknown name.
std::optional<Color> PaletteColor(std::string_view name);
using ColorName = Word<PaletteColor>;

// Returns the colour, lighter by this many steps or, below 0, darker.
Color Shade(Color color, int steps);

}  // namespace engine
