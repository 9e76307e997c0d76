#pragma once

#include "engine/base/RandomSource.h"

namespace engine {

// The current world's random source for what must differ from everybody else's: user ids, codes, names of rooms. Its
// seed comes from the system, whereas Random() draws the same in every game without a display. A test may set it.
RandomSource& UniqueRandom();

}  // namespace engine
