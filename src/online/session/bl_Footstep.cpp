#include "online/session/bl_Footstep.h"

#include "engine/audio/SoundMaker.h"

namespace game::TarnwickOnline {

void bl_Footstep::Walk(float metres, float volume) {
    sinceStep += metres;
    if (sinceStep < stride) return;
    sinceStep = 0;
    constexpr unsigned different = 4;
    Play(MakeSound("step.grass", ++steps % different), volume);
}

void bl_Footstep::Play(const AudioClipRef& sound, float volume) {
    if (source && sound && source->IsActiveAndEnabled()) source->PlayOneShot(sound, volume);
}

}  // namespace game::TarnwickOnline
