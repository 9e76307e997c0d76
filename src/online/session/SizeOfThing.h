#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/Vector.h"

namespace game {

// Whether a scale that another device tells is plausible. Tools make things up to ten times as large, and things that
// shrink away end at a hundredth.
inline bool IsSizeOfThing(Vector3 scale) {
    constexpr float smallest = 0.001f, largest = 100;
    const auto [least, most] = std::minmax({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return least >= smallest && most <= largest;
}

}  // namespace game
