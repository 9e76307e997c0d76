#pragma once

#include "engine/audio/AudioClip.h"
#include "weapons/legacy/RangeThing.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A practice target. It falls over when it is hit and stands up again after a while.
class TargetScript : public RangeThing {
public:
    Ref<Transform> board;  // the part that falls, about its own x axis
    float fallAngle = -84;
    float minTime = 2, maxTime = 4;  // seconds until it stands up
    AudioClipRef downSound, upSound;
    Ref<AudioSource> audioSource;

    void Start() override;
    void Update() override;

private:
    Routine FallAndStandUp();

    Quaternion upright;
    RoutineHandle fall;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
