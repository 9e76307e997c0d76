#pragma once

#include <vector>

#include "engine/math/Color.h"

namespace engine {

// Colours over a time from 0 to 1. Colour and opacity have keys of their own, each in the order of their time.
struct Gradient {
    struct ColorKey {
        float time = 0;
        Color color;  // without its alpha
    };
    struct AlphaKey {
        float time = 0;
        float alpha = 1;
    };

    std::vector<ColorKey> colors;
    std::vector<AlphaKey> alphas;
    bool steps = false;  // no blending: each key's colour is shown up to the time of the key

    Gradient() = default;
    Gradient(Color from, Color to) : colors{{0, from}, {1, to}}, alphas{{0, from.a}, {1, to.a}} {}

    // White where there are no keys.
    Color Evaluate(float time) const;
};

}  // namespace engine
