#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// A sound as plain data. Sounds with one channel can be placed in the world; those with two are always flat.
class AudioClip {
public:
    std::string name;
    int rate = 44100;  // samples a second
    int channels = 1;  // 1 or 2; the samples of two alternate
    std::vector<int16_t> samples;
    float variety = 0;  // how much higher or lower, as a part, it may be played each time
    float reach = 0;    // metres; nobody hears it from farther away. 0: it carries without end

    float Length() const { return rate > 0 ? float(samples.size() / channels) / float(rate) : 0; }  // seconds

    // From the bytes of an uncompressed WAV file, 8, 16, 24 or 32 bits; null for anything else.
    static std::shared_ptr<AudioClip> FromWav(std::span<const uint8_t> bytes);
};

using AudioClipRef = std::shared_ptr<AudioClip>;

}  // namespace engine
