#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// The sounds that the feet of a player in a room make.
class bl_Footstep : public Component {
public:
    Ref<AudioSource> source;
    float stride = 2.4f;  // metres from step to step

    void Walk(float metres, float volume = 1);
    void Play(const AudioClipRef& sound, float volume);

private:
    float sinceStep = 0;
    unsigned steps = 0;
};

}  // namespace game::TarnwickOnline
