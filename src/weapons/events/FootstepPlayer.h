#pragma once

#include "engine/anim/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class MovementBehaviour;

// The sound of the player's own steps: one loop for walking and one for running.
class FootstepPlayer : public Component {
public:
    Ref<MovementBehaviour> movementBehaviour;
    Ref<Animator> characterAnimator;
    Ref<AudioSource> audioSource;
    float minVelocityMagnitude = 1;  // square of the speed above which steps are heard
    AudioClipRef audioClipWalking, audioClipRunning;

    void Wake() override;
    void Update() override;

private:
    void Change(const AudioClipRef& steps);
};

// Steps at this distance in seconds, to be looped.
AudioClipRef MakeStepLoop(float seconds);

}  // namespace game::Ombrevo::Kestrune
