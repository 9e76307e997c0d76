#pragma once

#include "engine/audio/AudioSource.h"

namespace game {

// The sound of a bicycle or a horse: volume and pitch rise with the speed, and it pauses when the ride stops.
struct RidingSound {
    float fadeSpeed = 5;                       // change of volume a second
    float minPitch = 0.95f, maxPitch = 1.05f;  // at rest and at full speed
    float moveThreshold = 0.2f;                // metres a second from which it counts as moving

    static void Begin(AudioSource& source);
    void Follow(AudioSource& source, float speed, float fullSpeed, bool ridden) const;  // call it every frame
};

}  // namespace game
