#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundDevice.h"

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
}

float AudioModule::GainOf(const Voice& voice, Vector3& direction) const {
    const AudioSource* source = voice.source.Get();
    float gain = voice.scale;
    float blend = 1, near = 1, far = 500;
    Vector3 position = voice.position;
    if (source) {
        const float level = GroupLevel(source->group);
        gain *= source->mute ? 0 : source->volume * std::pow(10.0f, level / 20);
        blend = source->spatialBlend;
        near = std::max(source->minDistance, 0.01f);
        far = std::max(source->maxDistance, near);
        position = source->transform.Position();
    }
    if (!ears || blend <= 0) return gain;
    const Vector3 way = ears->Rotation().Inverse() * (position - ears->Position());
    const float distance = way.Length();
    gain *= 1 + blend * (near / std::clamp(distance, near, far) - 1);
    // Right at the ears a sound has no direction.
    direction = way.Normalized() * std::min(1.0f, distance / near) * blend;
    return gain;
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
        const AudioSource* source = voice->source.Get();
        Vector3 direction;
        const float gain = GainOf(*voice, direction);
        if (std::exchange(voice->moved, false)) device->SetTime(voice->deviceVoice, voice->time);
        device->Set(voice->deviceVoice, gain, source ? source->pitch : 1, source && source->loop && !voice->isShot,
                    direction);
        device->SetPaused(voice->deviceVoice, voice->paused);
    }
    device->Update();
}

}  // namespace engine
