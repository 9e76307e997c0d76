#pragma once

#include <AL/alc.h>

#include <span>
#include <vector>

#include "engine/audio/VoicePacket.h"
#include "engine/base/Event.h"
#include "engine/base/Value.h"
#include "engine/base/World.h"

namespace engine {

// The player's microphone. It is open only while it records, and records only when the player has allowed it
// (Device::Request "microphone"). The packets are for VoiceSpeaker on the other devices.
class VoiceRecorder : public WorldModule {
public:
    ~VoiceRecorder() override;

    bool IsRecording() const { return recording; }
    void SetRecording(bool on);
    bool isMissing = false;  // the machine has no microphone; known only after recording was first tried
    bool transmitting = false;

    Event<Bytes> OnPacket;  // with 40 ms of speech; raised while it records and transmits, but not for silence

    // Takes speech as if it came from the microphone, 16000 samples a second.
    void Hear(std::span<const int16_t> speech);

    void ReadInput() override;

private:
    void ReopenIfGone();

    ALCdevice* microphone = nullptr;
    double nextTry = 0;  // real time
    bool recording = false;
    std::vector<int16_t> heard;
    VoicePacker packer;
};

// The microphone of the current world.
VoiceRecorder& Microphone();

}  // namespace engine
