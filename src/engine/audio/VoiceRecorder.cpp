#include "engine/audio/VoiceRecorder.h"

#include <AL/al.h>

#include "engine/platform/Platform.h"

namespace engine {

VoiceRecorder& Microphone() { return World::Current().Module<VoiceRecorder>(); }

VoiceRecorder::~VoiceRecorder() {
    if (microphone) alcCaptureCloseDevice(microphone);
}

void VoiceRecorder::SetRecording(bool on) {
    on = on && Platform().device.Check("microphone") == Permission::Granted;
    if (on == recording) return;
    recording = on;
    heard.clear();
    if (on && Platform().usesSystem) {
        constexpr int halfSecond = VoicePacket::rate / 2;
        microphone = alcCaptureOpenDevice(nullptr, VoicePacket::rate, AL_FORMAT_MONO16, halfSecond);
        isMissing = !microphone;
        if (microphone) alcCaptureStart(microphone);
    } else if (microphone) {
        alcCaptureCloseDevice(microphone);
        microphone = nullptr;
    }
}

void VoiceRecorder::Hear(std::span<const int16_t> speech) {
    if (recording) heard.insert(heard.end(), speech.begin(), speech.end());
}

void VoiceRecorder::ReadInput() {
    if (microphone) {
        ALCint count = 0;
        alcGetIntegerv(microphone, ALC_CAPTURE_SAMPLES, 1, &count);
        std::vector<int16_t> speech(static_cast<size_t>(count));
        if (count > 0) alcCaptureSamples(microphone, speech.data(), count);
        Hear(speech);
    }
    size_t used = 0;
    for (; used + VoicePacket::samples <= heard.size(); used += VoicePacket::samples) {
        if (!transmitting) continue;
        const Bytes packet = packer.Pack(std::span(heard).subspan(used, VoicePacket::samples));
        if (!packet.empty()) OnPacket(packet);
    }
    // A listener may have stopped the recording, and with it dropped what was heard.
    heard.erase(heard.begin(), heard.begin() + ptrdiff_t(std::min(used, heard.size())));
}

}  // namespace engine
