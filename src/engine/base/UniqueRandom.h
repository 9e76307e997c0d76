#pragma once

#include "engine/base/RandomSource.h"

namespace engine {

// Random numbers of the current world for things that must differ from those of all other games: user ids, codes, names
// of rooms. The seed comes from the system, whereas Random() draws the same in every game without a display. A test may
// set the seed.
RandomSource& UniqueRandom();

}  // namespace engine
