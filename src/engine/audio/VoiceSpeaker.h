#pragma once

#include "engine/audio/VoicePacket.h"
#include "engine/base/Component.h"
#include "engine/base/Value.h"

namespace engine {

// Lets another player's voice be heard from the place of its object.
class VoiceSpeaker : public Component {
public:
    float volume = 1;
    float spatialBlend = 1;
    float minDistance = 3, maxDistance = 60;

    void Play(const Bytes& packet);
    bool IsSpeaking() const;

    void OnDisable() override;

private:
    VoiceUnpacker unpacker;
};

}  // namespace engine
