#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A piece of something broken. It makes a sound when it hits something, and finally shrinks and disappears.
class DebrisScript : public Component {
public:
    std::vector<AudioClipRef> debrisSounds;
    float loudSpeed = 2;             // metres a second from which an impact makes a sound
    float minTime = 5, maxTime = 8;  // seconds until it disappears

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine Vanish();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
