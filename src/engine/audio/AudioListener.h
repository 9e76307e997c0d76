#pragma once

#include "engine/base/Component.h"

namespace engine {

// The ears of the player, mostly on a camera. If several are on, the newest one counts; while none is on, the player
// hears from the camera that shows him the game.
class AudioListener : public Component {};

// A room around its object that makes sounds echo while the listener is in it: fully up to the smaller distance,
// fading out up to the larger one.
class ReverbZone : public Component {
public:
    float minDistance = 10, maxDistance = 15;
    float decay = 1.5f;  // seconds until an echo has died away
    float level = 0.3f;  // of the echo against the sound itself
};

}  // namespace engine
