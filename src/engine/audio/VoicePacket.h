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

// At the mouth.
class VoicePacker {
public:
    // Of just so many samples. Nothing for silence.
    Bytes Pack(std::span<const int16_t> speech);

private:
    std::shared_ptr<OpusEncoder> encoder;
    uint16_t number = 0;
};

// At the ear: one for each mouth. It fills the gaps of packets that got lost.
class VoiceUnpacker {
public:
    VoiceUnpacker() = default;
    VoiceUnpacker(const VoiceUnpacker&) {}  // for somebody else
    VoiceUnpacker& operator=(const VoiceUnpacker&) = delete;

    // What is to be heard next. Nothing for what comes late or is no packet: it comes from other players.
    std::vector<int16_t> Unpack(const Bytes& packet);

private:
    std::shared_ptr<OpusDecoder> decoder;
    uint16_t next = 0;  // number
};

}  // namespace engine
