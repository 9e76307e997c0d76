#include "engine/audio/VoicePacket.h"

#include <opus/opus.h>

namespace engine {

namespace {

constexpr int bitRate = 18000;
constexpr size_t numberSize = 2, largest = 400, silence = 2;  // bytes
constexpr int longestGap = 4;                                 // packets; after a longer gap the speech begins anew

}  // namespace

Bytes VoicePacker::Pack(std::span<const int16_t> speech) {
    if (speech.size() != VoicePacket::samples) return {};
    if (!encoder) {
        int problem = OPUS_OK;
        encoder.reset(opus_encoder_create(VoicePacket::rate, 1, OPUS_APPLICATION_VOIP, &problem), opus_encoder_destroy);
        if (!encoder) return {};
        opus_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(bitRate));
        opus_encoder_ctl(encoder.get(), OPUS_SET_DTX(1));
        // Each packet also carries a rough copy of the one before.
        opus_encoder_ctl(encoder.get(), OPUS_SET_INBAND_FEC(1));
        opus_encoder_ctl(encoder.get(), OPUS_SET_PACKET_LOSS_PERC(10));
    }
    Bytes packet(largest);
    const int size = opus_encode(encoder.get(), speech.data(), VoicePacket::samples, packet.data() + numberSize,
                                 opus_int32(largest - numberSize));
    packet[0] = uint8_t(number);
    packet[1] = uint8_t(number >> 8);
    ++number;
    packet.resize(size > int(silence) ? numberSize + size_t(size) : 0);
    return packet;
}

std::vector<int16_t> VoiceUnpacker::Unpack(const Bytes& packet) {
    if (packet.size() <= numberSize || packet.size() > largest) return {};
    const auto number = uint16_t(packet[0] | packet[1] << 8);
    int lost = int16_t(number - next);
    const bool isFirst = !decoder;
    if (isFirst) {
        int problem = OPUS_OK;
        decoder.reset(opus_decoder_create(VoicePacket::rate, 1, &problem), opus_decoder_destroy);
        if (!decoder) return {};
    }
    if (!isFirst && lost < 0 && lost > -longestGap) return {};
    if (isFirst || lost < 0 || lost > longestGap) lost = 0;

    std::vector<int16_t> heard(size_t(lost + 1) * VoicePacket::samples);
    int16_t* place = heard.data();
    const uint8_t* data = packet.data() + numberSize;
    const auto size = opus_int32(packet.size() - numberSize);
    // This packet has a rough copy of the last lost one; those before that are guessed.
    for (; lost >= 0; --lost, place += VoicePacket::samples) {
        const bool guess = lost > 1;
        if (opus_decode(decoder.get(), guess ? nullptr : data, guess ? 0 : size, place, VoicePacket::samples,
                        lost == 1) != VoicePacket::samples)
            return {};
    }
    next = uint16_t(number + 1);
    return heard;
}

}  // namespace engine
