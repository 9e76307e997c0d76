#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

// Speech travels in packets of 40 ms, a quarter of its size as samples. Each can be understood by itself, since some
// get lost.
struct VoicePacket {
    static constexpr int rate = 16000;
    static constexpr int samples = rate / 25;

    static Bytes Pack(std::span<const int16_t> speech);
    // Nothing for what is no packet: it comes from other players.
    static std::vector<int16_t> Unpack(const Bytes& packet);
};

}  // namespace engine
