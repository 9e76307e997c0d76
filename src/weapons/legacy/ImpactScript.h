#pragma once

// No scene of the game has it.

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// The mark of a shot: sounds once and disappears after a while.
class ImpactScript : public Component {
public:
    std::vector<AudioClipRef> impactSounds;  // one of them
    float despawnTime = 10;                  // seconds

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
