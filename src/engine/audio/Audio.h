#pragma once

#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/math/Vector.h"

namespace engine {

class SoundDevice;
class VoiceSpeaker;

// The sound of a world. It plays on the machine's sound device once the application has asked for it, and is silent
// without one; everything that the game can see of a sound is the same either way.
class AudioModule : public WorldModule {
public:
    AudioModule();
    ~AudioModule() override;

    // Returns false, and stays silent, when the machine has no sound device.
    bool OpenDevice();
    // Opens a device that plays nothing: Record returns what would be heard. Ask it after each frame of the world, for
    // the length of that frame. Left and right take turns, 44100 samples of each a second, and full scale is 1.
    bool OpenRecorder();
    std::vector<float> Record(double seconds);

    float Volume() const { return volume; }  // volume of everything, 0 to 1
    void SetVolume(float newVolume);

    // Levels of named groups of sources ("Music", "Effects") in decibels: 0 is unchanged, minus infinity is silence.
    float GroupLevel(const std::string& group) const;
    void SetGroupLevel(const std::string& group, float decibels);

    void ReadInput() override;
    void EndFrame() override;

private:
    friend class AudioSource;
    friend class VoiceSpeaker;

    // The state of a sound on the device.
    struct Playing {
        int voice = 0;       // the device's number for it; 0: the device doesn't play it
        float pitch = 1;     // factor: the same clip sounds a little different each time
        float loudness = 1;  // higher when it stands for several equal sounds
        float fade = 1;      // rises to 1 while the sound fades in, falls to -1 before it is paused
    };
    // A sound that is under way.
    struct Voice {
        AudioClipRef clip;
        Ref<AudioSource> source = {};  // null for a sound that has no source
        bool isShot = false;           // a sound of PlayOneShot, which plays beside the source's own sound
        bool paused = false;
        Vector3 position = {};  // used without a source
        float scale = 1;        // factor for the volume
        double time = 0;        // seconds into the clip; negative before a delayed start
        bool moved = false;     // the device must jump to `time`
        bool isLate = false;    // the sound began late, because its samples had to be made first
        int equalGroup = 0;     // number that equal sounds share if they began together: one is played for all; 0: none
        float share = 1;        // factor that turns down a loop among equal ones
        Playing playing = {};

        bool Loops() const;
    };

    // Another player who speaks.
    struct Speech {
        Ref<VoiceSpeaker> speaker;
        double left = 0;                                 // seconds still to be heard
        std::vector<std::vector<int16_t>> arrived = {};  // samples that the device doesn't have yet
        int deviceStream = 0;
    };
    // The place of a sound, and how far it carries.
    struct Reach {
        Vector3 position;
        float blend = 1, minDistance = 1, maxDistance = 500;
        float end = 0;  // metres from which on it is silent; 0: it can be heard everywhere
    };
    // A sound as it arrives at the ears.
    struct Heard {
        float gain = 0;
        float distance = 0;
        Vector3 direction = {};
    };

    void ReplaceDevice();
    Voice* Find(const AudioSource& source);
    void Remove(const AudioSource& source, bool withShots);
    void FindEars();
    Heard Hear(float gain, const Reach& reach) const;
    Heard Hear(const Voice& voice) const;
    void PlayEqualSoundsOnce();
    void TurnDownLoops();
    bool CanStart(Voice& voice) const;
    void Begin(Voice& voice);
    void Play(Voice& voice);
    void Play(Speech& speech);

    float volume = 1;
    std::map<std::string, float> levels;
    std::vector<std::unique_ptr<Voice>> voices;
    std::vector<Speech> speeches;
    std::unique_ptr<SoundDevice> device;
    double nextTry = INFINITY;  // real time at which a device that has gone is replaced
    Ref<Transform> ears;
    Quaternion facing;  // turn of the camera: sounds come from the left if their source is left in the picture
    int lastEqualGroup = 0;
    RandomSource random;  // separate from the game's, as what is heard must change nothing in the game
};

// The sound of the current world.
AudioModule& Audio();

}  // namespace engine
