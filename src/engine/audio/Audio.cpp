#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/VoicePacket.h"
#include "engine/audio/VoiceSpeaker.h"

namespace engine {

AudioModule& Audio() { return World::Current().Module<AudioModule>(); }

AudioModule::AudioModule() = default;
AudioModule::~AudioModule() = default;

bool AudioModule::OpenDevice() {
    try {
        device = std::make_unique<SoundDevice>();
        device->SetVolume(volume);
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("no sound: ") + error.what());
    }
    return device != nullptr;
}

void AudioModule::SetVolume(float newVolume) {
    volume = std::clamp(newVolume, 0.0f, 1.0f);
    if (device) device->SetVolume(volume);
}

float AudioModule::GroupLevel(const std::string& group) const {
    auto found = levels.find(group);
    return found == levels.end() ? 0 : found->second;
}

void AudioModule::SetGroupLevel(const std::string& group, float decibels) { levels[group] = decibels; }

AudioModule::Voice* AudioModule::Find(const AudioSource& source) {
    for (auto& voice : voices)
        if (!voice->isShot && voice->source == &source) return voice.get();
    return nullptr;
}

void AudioModule::Remove(const AudioSource& source, bool withShots) {
    std::erase_if(voices, [&](auto& voice) {
        if (voice->source != &source || (voice->isShot && !withShots)) return false;
        if (voice->deviceVoice) device->Stop(voice->deviceVoice);
        return true;
    });
}

// Sounds go on by the clock, whatever a device does.
void AudioModule::ReadInput() {
    const float seconds = Time().RealDelta();
    std::erase_if(voices, [&](auto& voice) {
        const AudioSource* source = voice->source.Get();
        if (voice->paused) return false;
        const bool loops = source && source->loop && !voice->isShot;
        const float length = voice->clip->Length();
        voice->time += voice->time < 0 ? seconds : seconds * (source ? source->pitch : 1);
        if (voice->time < length) return false;
        if (loops && length > 0) {
            voice->time = std::fmod(voice->time, length);
            return false;
        }
        if (voice->deviceVoice) device->LetEnd(voice->deviceVoice);
        return true;
    });
    for (Speech& speech : speeches) speech.left -= seconds;
    constexpr double pause = 5;  // between two sentences
    std::erase_if(speeches, [&](Speech& speech) {
        if (speech.speaker && speech.left > -pause) return false;
        if (speech.deviceStream) device->StopStream(speech.deviceStream);
        return true;
    });
}

void AudioModule::Place(int deviceVoice, float gain, const Reach& reach) {
    Vector3 direction;
    if (ears && reach.blend > 0) {
        const float near = std::max(reach.minDistance, 0.01f), far = std::max(reach.maxDistance, near);
        const Vector3 way = ears->Rotation().Inverse() * (reach.position - ears->Position());
        const float distance = way.Length();
        gain *= 1 + reach.blend * (near / std::clamp(distance, near, far) - 1);
        // Right at the ears a sound has no direction.
        direction = way.Normalized() * std::min(1.0f, distance / near) * reach.blend;
    }
    device->Place(deviceVoice, gain, direction);
}

void AudioModule::EndFrame() {
    if (!device) return;
    ears = nullptr;
    for (AudioListener* listener : FindComponents<AudioListener>())
        if (listener->Enabled()) ears = listener->transform;

    float decay = 0, level = 0;
    if (ears) {
        for (ReverbZone* zone : FindComponents<ReverbZone>()) {
            if (!zone->Enabled()) continue;
            const float distance = Vector3::Distance(zone->transform.Position(), ears->Position());
            const float width = std::max(zone->maxDistance - zone->minDistance, 0.01f);
            const float here = zone->level * std::clamp((zone->maxDistance - distance) / width, 0.0f, 1.0f);
            if (here > level) {
                level = here;
                decay = zone->decay;
            }
        }
    }
    device->SetReverb(decay, level);

    for (auto& voice : voices) {
        if (voice->time < 0) continue;
        if (!voice->deviceVoice) voice->deviceVoice = device->Start(voice->clip, voice->time);
        if (!voice->deviceVoice) continue;  // too many at once: this one is not heard
        if (std::exchange(voice->moved, false)) device->SetTime(voice->deviceVoice, voice->time);
        if (const AudioSource* source = voice->source.Get()) {
            const float gain = source->mute ? 0 : source->volume * std::pow(10.0f, GroupLevel(source->group) / 20);
            Place(voice->deviceVoice, gain * voice->scale,
                  {source->transform.Position(), source->spatialBlend, source->minDistance, source->maxDistance});
            device->Shape(voice->deviceVoice, source->pitch, source->loop && !voice->isShot);
        } else {
            Place(voice->deviceVoice, voice->scale, {voice->position});
            device->Shape(voice->deviceVoice, 1, false);
        }
        device->SetPaused(voice->deviceVoice, voice->paused);
    }
    for (Speech& speech : speeches) {
        if (!speech.deviceStream) speech.deviceStream = device->StartStream();
        const auto arrived = std::exchange(speech.arrived, {});
        const VoiceSpeaker* speaker = speech.speaker.Get();
        if (!speech.deviceStream || !speaker) continue;
        Place(speech.deviceStream, speaker->volume,
              {speaker->transform.Position(), speaker->spatialBlend, speaker->minDistance, speaker->maxDistance});
        for (auto& samples : arrived) device->Queue(speech.deviceStream, samples, VoicePacket::rate);
    }
    device->Update();
}

}  // namespace engine
