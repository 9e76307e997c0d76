#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/GameObject.h"

namespace game::Trundor {

// How tyres grip, sound and smoke on a kind of ground.
struct GroundConfig {
    std::string Caption;
    AudioClipRef IdleAudioClip, SlipAudioClip;     // while tyres roll and while they slide
    Ref<GameObject> IdleParticles, SlipParticles;  // templates of the particles that they throw up; null: none
    bool TemperatureDependent = false;             // more SlipParticles when the tyre is hot
    bool SpeedDependent = false;                   // more IdleParticles when the car is fast
    float WheelStiffness = 1;                      // grip of the tyres
};

// Two kinds of ground are the same if these pointers are equal.
using GroundConfigRef = std::shared_ptr<const GroundConfig>;

}  // namespace game::Trundor
