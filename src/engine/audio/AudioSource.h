#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace engine {

// Plays one sound from the place of its object, and any number of single shots beside it. Sounds run in real time.
// A disabled or inactive source is silent and has stopped.
class AudioSource : public Component {
public:
    AudioClipRef clip;
    bool playOnWake = true;  // at every activation
    bool loop = false;
    bool mute = false;
    float volume = 1;         // 0 to 1
    float pitch = 1;          // 2 plays twice as fast and an octave higher
    float spatialBlend = 0;   // 0: as loud everywhere, 1: from its place
    float minDistance = 1;    // metres up to which it is as loud as it gets
    float maxDistance = 500;  // metres that it carries; from twice as far it is silent
    std::string group;        // see Audio::SetGroupLevel

    void Play();  // from the start
    void PlayDelayed(float seconds);
    void PlayOneShot(AudioClipRef sound, float scale = 1);
    void Pause();
    void Unpause();
    void Stop();             // also the single shots
    bool IsPlaying() const;  // the sound or a single shot; not while paused
    float Time() const;      // seconds into the clip
    void SetTime(float seconds);

    // Plays a sound at a place in the world, without a source.
    static void PlayAt(AudioClipRef sound, Vector3 position, float volume = 1);

    void OnEnable() override;
    void OnDisable() override;
};

// Gives the object a source that is heard from its place; the members are those of AudioSource:
//
//     AddPlacedSound(engine, {.clip = MakeSound("engine.tank"), .loop = true, .minDistance = 6});
struct PlacedSound {
    AudioClipRef clip = {};
    bool playOnWake = true, loop = false;
    float volume = 1;
    float minDistance = 1, maxDistance = 500;
    std::string group = {};
};
AudioSource& AddPlacedSound(GameObject& object, PlacedSound sound);

}  // namespace engine
