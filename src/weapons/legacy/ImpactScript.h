#pragma once

// No scene of the game has this component.

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// The mark of a shot. It makes one sound and disappears after a while.
class ImpactScript : public Component {
public:
    std::vector<AudioClipRef> impactSounds;  // one of them is played at random
    float despawnTime = 10;                  // seconds

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
