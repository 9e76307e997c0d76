#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// A sound as plain data. Sounds with one channel can be placed in the world; those with two are the same everywhere.
class AudioClip {
public:
    std::string name;
    int rate = 44100;   // samples a second
    int channels = 1;   // 1 or 2; the samples of two alternate
    float variety = 0;  // part by which its pitch may be higher or lower each time it is played
    float reach = 0;    // metres; nobody hears it from farther away. 0: it carries without end

    const std::vector<int16_t>& Samples() const;
    void SetSamples(std::vector<int16_t> samples);
    // `make` is called for that many samples when they are first asked for, or on another thread after Prepare.
    void MakeSamplesLater(size_t count, std::function<std::vector<int16_t>()> make);
    void Prepare() const;
    bool IsMade() const { return making->isMade; }  // Samples() returns at once

    float Length() const { return rate > 0 ? float(making->count / channels) / float(rate) : 0; }  // seconds

    // Reads the bytes of an uncompressed WAV file, 8, 16, 24 or 32 bits; null for anything else.
    static std::shared_ptr<AudioClip> FromWav(std::span<const uint8_t> bytes);

private:
    struct Making {
        std::once_flag once;
        std::function<std::vector<int16_t>()> make;
        size_t count = 0;
        std::vector<int16_t> samples;
        std::atomic<bool> isMade = true;
        bool isPreparing = false;
        void Finish();
    };
    std::shared_ptr<Making> making = std::make_shared<Making>();  // the thread may need it longer than the clip lives
};

using AudioClipRef = std::shared_ptr<AudioClip>;

}  // namespace engine
