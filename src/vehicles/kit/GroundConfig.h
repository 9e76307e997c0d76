#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/GameObject.h"

namespace game::Trundor {

// How it is to drive on something.
struct GroundConfig {
    std::string Caption;
    AudioClipRef IdleAudioClip, SlipAudioClip;     // while tyres roll and while they slide
    Ref<GameObject> IdleParticles, SlipParticles;  // templates of what they throw up; absent: nothing
    bool TemperatureDependent = false;             // more of the latter when the tyre is hot
    bool SpeedDependent = false;                   // more of the former when the car is fast
    float WheelStiffness = 1;                      // grip of the tyres
};

// Whoever compares two kinds of ground compares these.
using GroundConfigRef = std::shared_ptr<const GroundConfig>;

}  // namespace game::Trundor
