#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/audio/SoundThread.h"

namespace engine {

void AudioClip::Making::Finish() {
    if (isMade) return;
    std::call_once(once, [this] {
        samples = std::exchange(make, nullptr)();
        isMade = true;
    });
}

const std::vector<int16_t>& AudioClip::Samples() const {
    making->Finish();
    return making->samples;
}

void AudioClip::SetSamples(std::vector<int16_t> samples) {
    making = std::make_shared<Making>();
    making->count = samples.size();
    making->samples = std::move(samples);
}

void AudioClip::MakeSamplesLater(size_t count, std::function<std::vector<int16_t>()> make) {
    making = std::make_shared<Making>();
    making->count = count;
    making->isMade = false;
    making->make = std::move(make);
}

void AudioClip::Prepare() const {
    if (making->isMade || std::exchange(making->isPreparing, true)) return;
    SoundThread::Instance().Add(making, [making = making.get()] { making->Finish(); });
}

std::shared_ptr<AudioClip> AudioClip::FromWav(std::span<const uint8_t> bytes) {
    auto number = [&](size_t at, int size) {
        uint32_t value = 0;
        for (int i = 0; i < size; ++i) value |= uint32_t(bytes[at + i]) << (8 * i);
        return value;
    };
    auto is = [&](size_t at, const char* word) { return std::memcmp(&bytes[at], word, 4) == 0; };
    if (bytes.size() < 12 || !is(0, "RIFF") || !is(8, "WAVE")) return nullptr;

    constexpr int whole = 1, fraction = 3, extended = 0xFFFE;
    int format = 0, bits = 0;
    auto clip = std::make_shared<AudioClip>();
    for (size_t at = 12; at + 8 <= bytes.size();) {
        const size_t begin = at + 8, size = std::min<size_t>(number(at + 4, 4), bytes.size() - begin);
        if (is(at, "fmt ") && size >= 16) {
            format = int(number(begin, 2));
            if (format == extended && size >= 26) format = int(number(begin + 24, 2));
            clip->channels = int(number(begin + 2, 2));
            clip->rate = int(number(begin + 4, 4));
            bits = int(number(begin + 14, 2));
        } else if (is(at, "data")) {
            const bool known = (format == whole && (bits == 8 || bits == 16 || bits == 24 || bits == 32)) ||
                               (format == fraction && bits == 32);
            if (!known || clip->channels < 1 || clip->channels > 2 || clip->rate < 1000 || clip->rate > 192000)
                return nullptr;
            const int width = bits / 8;
            const size_t count = size / width / clip->channels * clip->channels;
            std::vector<int16_t> samples(count);
            for (size_t i = 0; i < count; ++i) {
                const size_t sample = begin + i * width;
                if (format == fraction) {
                    const uint32_t raw = number(sample, 4);
                    float value;
                    std::memcpy(&value, &raw, 4);
                    samples[i] = int16_t(std::lrint(std::isfinite(value) ? std::clamp(value, -1.0f, 1.0f) * 32767 : 0));
                } else if (bits == 8) {
                    samples[i] = int16_t((int(bytes[sample]) - 128) * 256);
                } else {
                    samples[i] = int16_t(number(sample + width - 2, 2));  // the upper two bytes
                }
            }
            clip->SetSamples(std::move(samples));
            return clip;
        }
        at = begin + size + size % 2;
    }
    return nullptr;
}

}  // namespace engine
