#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace engine {
class Light;
}

namespace game::Ombrevo::Kestrune::Legacy {

// What is seen and heard of an explosion: a bang, and a flash that dies away.
class ExplosionScript : public Component {
public:
    std::vector<AudioClipRef> explosionSounds;  // one of them
    Ref<Light> lightFlash;
    float lightDuration = 0.4f;  // seconds
    float despawnTime = 10;

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
