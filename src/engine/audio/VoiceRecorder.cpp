#include "engine/audio/VoiceRecorder.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <utility>

#include "engine/base/Clock.h"
#include "engine/platform/Platform.h"

namespace engine {

VoiceRecorder& Microphone() { return World::Current().Module<VoiceRecorder>(); }

VoiceRecorder::~VoiceRecorder() {
    if (microphone) alcCaptureCloseDevice(microphone);
}

// Returns null when there is no microphone.
static ALCdevice* OpenMicrophone() {
    constexpr int halfSecond = VoicePacket::rate / 2;
    ALCdevice* microphone = alcCaptureOpenDevice(nullptr, VoicePacket::rate, AL_FORMAT_MONO16, halfSecond);
    if (microphone) alcCaptureStart(microphone);
    return microphone;
}

void VoiceRecorder::SetRecording(bool on) {
    on = on && Platform().device.Check("microphone") == Permission::Granted;
    if (on == recording) return;
    recording = on;
    heard.clear();
    if (on && Platform().usesSystem) {
        microphone = OpenMicrophone();
        isMissing = !microphone;
    } else if (microphone) {
        alcCaptureCloseDevice(microphone);
        microphone = nullptr;
    }
}

// Opens the microphone again after the desktop's sound service has ended and come back.
void VoiceRecorder::ReopenIfGone() {
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(microphone, ALC_CONNECTED, 1, &isConnected);
    if (isConnected || Time().RealNow() < nextTry) return;
    constexpr double pause = 2;  // seconds
    nextTry = Time().RealNow() + pause;
    if (ALCdevice* again = OpenMicrophone()) alcCaptureCloseDevice(std::exchange(microphone, again));
}

void VoiceRecorder::Hear(std::span<const int16_t> speech) {
    if (recording) heard.insert(heard.end(), speech.begin(), speech.end());
}

void VoiceRecorder::ReadInput() {
    if (microphone) {
        ReopenIfGone();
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
