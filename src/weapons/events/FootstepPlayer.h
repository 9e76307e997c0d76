#pragma once

#include "engine/anim/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class MovementBehaviour;

// Plays the sound of the player's own steps: one loop for walking and one for running.
class FootstepPlayer : public Component {
public:
    Ref<MovementBehaviour> movementBehaviour;
    Ref<Animator> characterAnimator;
    Ref<AudioSource> audioSource;
    float minVelocityMagnitude = 1;  // square of the speed above which steps can be heard
    AudioClipRef audioClipWalking, audioClipRunning;

    void Wake() override;
    void Update() override;

private:
    void Change(const AudioClipRef& steps);
};

// Makes a sound of steps that can be looped. `seconds` is the time between two steps.
AudioClipRef MakeStepLoop(float seconds);

}  // namespace game::Ombrevo::Kestrune
