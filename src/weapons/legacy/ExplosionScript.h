#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace engine {
class Light;
}

namespace game::Ombrevo::Kestrune::Legacy {

// The sound and the flash of light of an explosion. It removes its object afterwards.
class ExplosionScript : public Component {
public:
    std::vector<AudioClipRef> explosionSounds;  // one of them is played at random
    Ref<Light> lightFlash;
    float lightDuration = 0.4f;  // seconds
    float despawnTime = 10;

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
