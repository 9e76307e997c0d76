#pragma once

#include <string_view>

#include "engine/audio/AudioClip.h"

namespace engine {

// Makes sounds from a word and a number: no sound files are needed. The same two always give the same sound, another
// number another one of its kind.
//
// A kind may have a variant after a dot: "thud.wood", "step.grass". An unknown variant sounds like the plain kind; an
// unknown kind gives a soft click.
AudioClipRef MakeSound(std::string_view kind, unsigned seed = 0);

}  // namespace engine
