#include "engine/audio/VoiceSpeaker.h"

#include <algorithm>

#include "engine/audio/Audio.h"

namespace engine {

void VoiceSpeaker::Play(const Bytes& packet) {
    if (!IsActiveAndEnabled()) return;
    auto& speeches = Audio().speeches;
    auto speech = std::find_if(speeches.begin(), speeches.end(), [&](auto& each) { return each.speaker == this; });
    // Drops packets that arrive faster than they are spoken, as they would be heard later and later.
    constexpr double longestDelay = 0.6;
    if (speech != speeches.end() && speech->left > longestDelay) return;
    std::vector<int16_t> samples = unpacker.Unpack(packet);
    if (samples.empty()) return;
    if (speech == speeches.end()) speech = speeches.insert(speech, AudioModule::Speech{this});
    speech->left = std::max(speech->left, 0.0) + double(samples.size()) / VoicePacket::rate;
    if (Audio().device) speech->arrived.push_back(std::move(samples));
}

bool VoiceSpeaker::IsSpeaking() const {
    auto& speeches = Audio().speeches;
    return std::any_of(speeches.begin(), speeches.end(),
                       [&](auto& speech) { return speech.speaker == this && speech.left > 0; });
}

void VoiceSpeaker::OnDisable() {
    for (auto& speech : Audio().speeches)
        if (speech.speaker == this) speech.speaker = nullptr;
}

}  // namespace engine
