#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/math/Vector.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {

// The machine's sound device. It plays voices by number around a listener who stands still in the middle.
class SoundDevice {
public:
    SoundDevice();  // throws std::runtime_error when there is none
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;

    // Answers the voice's number, or 0 when no more voices fit.
    int Start(const AudioClipRef& clip, double time);
    // The direction is in the listener's own axes; zero is everywhere.
    void Place(int voice, float gain, Vector3 direction);
    void Shape(int voice, float pitch, bool loop);  // a new voice begins to sound
    void SetTime(int voice, double time);
    void SetPaused(int voice, bool paused);
    void Stop(int voice);
    void LetEnd(int voice);  // plays what is left and then forgets it

    // A voice whose sound comes bit by bit. It begins when a little has gathered, so that a late bit leaves no gap.
    int StartStream();
    void Queue(int stream, const std::vector<int16_t>& samples, int rate);
    void StopStream(int stream);

    void SetVolume(float volume);
    void SetReverb(float decay, float level);  // 0: none
    void Update();

private:
    static void DropPlayed(int stream);
    struct Buffer {
        std::weak_ptr<AudioClip> clip;
        unsigned id;
    };
    unsigned BufferOf(const AudioClipRef& clip);

    ALCdevice_struct* device = nullptr;
    ALCcontext_struct* context = nullptr;
    std::unordered_map<const AudioClip*, Buffer> buffers;
    std::vector<int> ending;
    unsigned effect = 0, effectSlot = 0;
    float reverbDecay = 0, reverbLevel = 0;
};

}  // namespace engine
