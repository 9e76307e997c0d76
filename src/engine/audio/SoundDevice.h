#pragma once

#include <AL/alc.h>

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/math/Vector.h"

namespace engine {

// Plays voices by number around a listener who stands still in the middle.
class SoundDevice {
public:
    enum class Output {
        Speakers,
        Memory  // plays nothing; Render returns what would be heard
    };
    explicit SoundDevice(Output output);  // throws std::runtime_error when there is no such device
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    bool IsGone() const;  // as when the desktop's sound service ends; nothing can be heard any more

    // Whether a sound can begin at once. A clip without samples gets them first, on another thread, and can begin
    // later.
    bool CanStart(const AudioClip& clip) const;
    // Returns the voice's number, or 0 when no more voices fit.
    int Start(const AudioClipRef& clip, double time);
    // `direction` is in the listener's own axes; zero: the sound comes from everywhere.
    void Place(int voice, float gain, Vector3 direction);
    void Shape(int voice, float pitch, bool loop);  // a new voice begins to sound
    void SetTime(int voice, double time);
    void SetPaused(int voice, bool paused);
    void Stop(int voice);    // fades it out
    void LetEnd(int voice);  // plays what is left and then forgets it

    // A voice whose sound comes bit by bit. It begins when a little has gathered, so that a late bit leaves no gap.
    int StartStream();
    void Queue(int stream, const std::vector<int16_t>& samples, int rate);
    void StopStream(int stream);

    void SetVolume(float volume);
    void SetReverb(float decay, float level);  // 0: none
    void Update(float seconds);                // seconds since the last call

    // Returns the next `moments` samples for each ear, left and right in turn. Full scale is 1; louder sounds are not
    // cut off.
    static constexpr int renderRate = 44100;
    std::vector<float> Render(int moments);

private:
    static void DropPlayed(int stream);
    static void Forget(int voice);
    struct Buffer {
        std::weak_ptr<AudioClip> clip;
        unsigned id;
    };
    unsigned BufferOf(const AudioClipRef& clip);

    const Output output;
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::unordered_map<const AudioClip*, Buffer> buffers;
    std::vector<int> ending;
    std::vector<std::pair<int, float>> fading;  // voices, and the seconds until they stop
    unsigned effect = 0, effectSlot = 0;
    float reverbDecay = 0, reverbLevel = 0;
};

}  // namespace engine
