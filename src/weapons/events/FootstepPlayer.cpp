#include "weapons/events/FootstepPlayer.h"

#include <algorithm>
#include <utility>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "online/session/bl_Footstep.h"
#include "weapons/AHashes.h"
#include "weapons/MovementBehaviour.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

// Makes a sound of steps that can be looped. `seconds` is the time between two steps.
static AudioClipRef MakeStepLoop(std::string_view sound, float seconds) {
    auto loop = std::make_shared<AudioClip>();
    loop->name = "Steps";
    const size_t distance = size_t(seconds * float(loop->rate));
    std::vector<int16_t> samples(distance * 4);
    for (unsigned step = 0; step < 4; ++step) {
        const auto one = MakeSound(sound, step);
        const size_t length = std::min(one->Samples().size(), distance);
        std::copy_n(one->Samples().begin(), length, samples.begin() + long(step * distance));
    }
    loop->SetSamples(std::move(samples));
    return loop;
}

void FootstepPlayer::StepOn(std::string_view sound) {
    if (std::exchange(ground, sound) == sound) return;
    audioClipWalking = MakeStepLoop(sound, 0.46f);
    audioClipRunning = MakeStepLoop(sound, 0.32f);
}

void FootstepPlayer::Wake() {
    if (!audioSource) return;
    StepOn("step.grass");
    audioSource->clip = audioClipWalking;
    audioSource->loop = true;
}

void FootstepPlayer::Update() {
    if (!characterAnimator || !movementBehaviour || !audioSource) return Log::ReferenceError(*this);
    if (movementBehaviour->IsGrounded() && movementBehaviour->GetVelocity().SqrLength() > minVelocityMagnitude) {
        StepOn(TarnwickOnline::bl_Footstep::SoundBelow(transform));
        Change(characterAnimator->GetBool(AHashes::Running) ? audioClipRunning : audioClipWalking);
        if (!audioSource->IsPlaying()) audioSource->Play();
    } else if (audioSource->IsPlaying()) {
        audioSource->Pause();
    }
}

// Changes the loop. If one is playing, the other continues at the same step.
void FootstepPlayer::Change(const AudioClipRef& steps) {
    if (audioSource->clip == steps) return;
    const bool goesOn = audioSource->IsPlaying() && audioSource->clip && steps;
    const float part = goesOn ? audioSource->Time() / audioSource->clip->Length() : 0;
    audioSource->clip = steps;
    if (!goesOn) return;
    audioSource->Play();
    audioSource->SetTime(part * steps->Length());
}

}  // namespace game::Ombrevo::Kestrune
