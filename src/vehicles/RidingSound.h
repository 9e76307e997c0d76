#pragma once

#include "engine/audio/AudioSource.h"

namespace game {

// The sound of something that is ridden: it swells and rises with the speed and rests with it.
struct RidingSound {
    float fadeSpeed = 5;                       // volume a second
    float minPitch = 0.95f, maxPitch = 1.05f;  // at rest and at full speed
    float moveThreshold = 0.2f;                // metres a second from which it counts as moving

    static void Begin(AudioSource& source);
    void Follow(AudioSource& source, float speed, float fullSpeed, bool ridden) const;  // every frame
};

}  // namespace game
