#pragma once

#include <vector>

#include "engine/math/Vector.h"

// Hears what the player of the current world would. A world has at most one pair.
class Earphones {
public:
    Earphones();

    std::vector<engine::Vector2> heard;  // left and right, 44100 a second; 1 is full scale

    // Forgets what was heard, steps the world and listens meanwhile.
    void Listen(double seconds);
    engine::Vector2 Loudest() const;  // of each ear
    float Peak() const;
    float Steepest() const;  // the largest jump from one moment to the next
};
