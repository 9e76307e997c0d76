#pragma once

#include <vector>

#include "engine/math/Vector.h"

// Records what the player of the current world would hear. A world has at most one pair.
class Earphones {
public:
    Earphones();

    std::vector<engine::Vector2> heard;  // left and right channel, 44100 samples a second; 1 is full scale

    // Clears `heard`, then steps the world for this long and records its sound.
    void Listen(double seconds);
    engine::Vector2 Loudest() const;  // the loudest moment of each ear
    float Peak() const;
    float Steepest() const;  // the largest jump from one sample to the next, which is heard as a click
};
