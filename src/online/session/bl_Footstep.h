#pragma once

#include <string_view>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Plays the steps of a player in a room. The ground decides how they sound.
class bl_Footstep : public Component {
public:
    Ref<AudioSource> source;
    float stride = 2.4f;  // metres from step to step
    float rung = 0.6f;    // metres from step to step on ladders

    // The kind of sound (see MakeSound) that steps make on the ground below these feet.
    static std::string_view SoundBelow(const Transform& feet);

    void Walk(float metres);
    void Climb(float metres);
    void Play(const AudioClipRef& sound, float volume);

private:
    void Move(float metres, float length, bool onGround);

    float sinceStep = 0;
    unsigned steps = 0;
};

}  // namespace game::TarnwickOnline
