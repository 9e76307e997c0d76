#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioClip.h"

namespace engine {

// Makes sounds from a word and a number: no sound files are needed. The same word and number always give the same
// sound; another number gives another sound of this kind. Asking again costs nothing.
//
// A kind may have a variant after a dot: "thud.wood", "step.grass". An unknown variant sounds like the plain kind, an
// unknown kind like a click. "engine", "fire", "stream", "wind", "roll", "skid", "siren", "music" and "song" are made
// to be looped; the variants of "song" are parts of one.
AudioClipRef MakeSound(std::string_view kind, unsigned seed = 0);

std::vector<std::string> SoundKinds();

}  // namespace engine
