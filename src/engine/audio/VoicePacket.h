#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Value.h"

struct OpusDecoder;
struct OpusEncoder;

namespace engine {

// Speech travels in numbered packets of 40 ms, some 100 bytes each.
struct VoicePacket {
    static constexpr int rate = 16000;
    static constexpr int samples = rate / 25;
};

// Packs the speech of this device's player.
class VoicePacker {
public:
    // Takes exactly VoicePacket::samples samples. Returns nothing for silence.
    Bytes Pack(std::span<const int16_t> speech);

private:
    std::shared_ptr<OpusEncoder> encoder;
    uint16_t number = 0;
};

// Unpacks the speech of one other player, and fills the gaps of packets that got lost.
class VoiceUnpacker {
public:
    VoiceUnpacker() = default;
    VoiceUnpacker(const VoiceUnpacker&) {}  // a copy is for another player, and starts anew
    VoiceUnpacker& operator=(const VoiceUnpacker&) = delete;

    // Returns the samples to play next. Returns nothing for packets that come late or are invalid: other players can
    // send anything.
    std::vector<int16_t> Unpack(const Bytes& packet);

private:
    std::shared_ptr<OpusDecoder> decoder;
    uint16_t next = 0;  // number of the next packet
};

}  // namespace engine
