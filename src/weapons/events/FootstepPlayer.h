#pragma once

#include <string_view>

#include "engine/anim/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class MovementBehaviour;

// Plays the sound of the player's own steps: one loop for walking and one for running, which follow the ground.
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
    void StepOn(std::string_view sound);
    void Change(const AudioClipRef& steps);

    std::string_view ground;  // the sound of its steps
};

}  // namespace game::Ombrevo::Kestrune
