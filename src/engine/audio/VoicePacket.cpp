#include "engine/audio/VoicePacket.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

namespace {

// Follows a wave in steps whose size adapts to it. Four bits say how far the next sample lies from the last. Both ends
// run the same steps.
class Follower {
public:
    static constexpr int sizes = 89;

    int value = 0, size = 0;

    int Encode(int sample) {
        const int step = Step(), distance = std::abs(sample - value);
        const int bits = std::min(7, distance * 4 / step) | (sample < value ? 8 : 0);
        Decode(bits);
        return bits;
    }
    int Decode(int bits) {
        const int step = Step(), move = (2 * (bits & 7) + 1) * step / 8;
        value = std::clamp(bits & 8 ? value - move : value + move, -32768, 32767);
        static constexpr int growth[] = {-1, -1, -1, -1, 2, 4, 6, 8};
        size = std::clamp(size + growth[bits & 7], 0, sizes - 1);
        return value;
    }

private:
    int Step() const {
        static const auto steps = [] {
            std::array<int, sizes> made;
            for (int i = 0; i < sizes; ++i) made[i] = int(7 * std::pow(1.1, i));
            return made;
        }();
        return steps[size];
    }
};

constexpr size_t headSize = 3;  // the first sample and the step size

}  // namespace

Bytes VoicePacket::Pack(std::span<const int16_t> speech) {
    if (speech.size() < 2) return {};
    Follower follower;
    follower.value = speech[0];
    // The first step fits the start of the wave.
    while (follower.size < Follower::sizes - 1 && 7 * std::pow(1.1, follower.size) < std::abs(speech[1] - speech[0]))
        ++follower.size;
    Bytes packet{uint8_t(speech[0]), uint8_t(speech[0] >> 8), uint8_t(follower.size)};
    for (size_t i = 0; i + 1 < speech.size(); i += 2) {
        const int low = follower.Encode(speech[i]);
        packet.push_back(uint8_t(low | follower.Encode(speech[i + 1]) << 4));
    }
    return packet;
}

std::vector<int16_t> VoicePacket::Unpack(const Bytes& packet) {
    if (packet.size() != headSize + samples / 2 || packet[2] >= Follower::sizes) return {};
    Follower follower;
    follower.value = int16_t(packet[0] | packet[1] << 8);
    follower.size = packet[2];
    std::vector<int16_t> speech;
    speech.reserve(samples);
    for (size_t i = headSize; i < packet.size(); ++i) {
        speech.push_back(int16_t(follower.Decode(packet[i] & 15)));
        speech.push_back(int16_t(follower.Decode(packet[i] >> 4)));
    }
    return speech;
}

}  // namespace engine
