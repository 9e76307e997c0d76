#pragma once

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

    // Answers false, and stays silent, when the machine has no sound device.
    bool OpenDevice();
    // Nothing is heard then; whoever asks gets what would be, in frames of the same length as the world's. Left and
    // right take turns, 44100 of each a second, and full scale is 1.
    bool OpenRecorder();
    std::vector<float> Record(double seconds);

    float Volume() const { return volume; }  // of everything, 0 to 1
    void SetVolume(float newVolume);

    // Levels of named groups of sources ("Music", "Effects") in decibels: 0 is unchanged, minus infinity is silence.
    float GroupLevel(const std::string& group) const;
    void SetGroupLevel(const std::string& group, float decibels);

    void ReadInput() override;
    void EndFrame() override;

private:
    friend class AudioSource;
    friend class VoiceSpeaker;

    // What the device does for a sound.
    struct Playing {
        int voice = 0;       // 0: nothing
        float pitch = 1;     // factor: the same clip sounds a little different each time
        float loudness = 1;  // it stands for several
        float fade = 1;      // up to 1 while it comes in, down to -1 before it may rest
    };
    // A sound that is under way.
    struct Voice {
        AudioClipRef clip;
        Ref<AudioSource> source = {};  // absent for a sound that belongs to nobody
        bool isShot = false;           // beside the source's own sound
        bool paused = false;
        Vector3 position = {};  // without a source
        float scale = 1;        // of the volume
        double time = 0;        // seconds into the clip; negative before a delayed start
        bool moved = false;     // the device must jump to `time`
        bool isLate = false;    // it had to be made first
        int choir = 0;          // equal sounds that began together have a number; one is played for all
        float share = 1;        // a loop's part among equal ones
        Playing playing = {};

        bool Loops() const;
    };

    // Another player who speaks.
    struct Speech {
        Ref<VoiceSpeaker> speaker;
        double left = 0;                                 // seconds still to be heard
        std::vector<std::vector<int16_t>> arrived = {};  // not yet on the device
        int deviceStream = 0;
    };
    // From where a sound comes, and how far it carries.
    struct Reach {
        Vector3 position;
        float blend = 1, minDistance = 1, maxDistance = 500;
        float end = 0;  // metres from where on it is silent; 0: nowhere
    };
    // How it arrives at the ears.
    struct Heard {
        float gain = 0;
        float distance = 0;
        Vector3 direction = {};
    };

    Voice* Find(const AudioSource& source);
    void Remove(const AudioSource& source, bool withShots);
    void FindEars();
    Heard Hear(float gain, const Reach& reach) const;
    Heard Hear(const Voice& voice) const;
    void FormChoirs();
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
    Ref<Transform> ears;
    int lastChoir = 0;
    RandomSource random;  // of its own: what is heard changes nothing in the game
};

// The sound of the current world.
AudioModule& Audio();

}  // namespace engine
