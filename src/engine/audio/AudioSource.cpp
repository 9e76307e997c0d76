#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Audio.h"

namespace engine {

void AudioSource::Play() { PlayDelayed(0); }

void AudioSource::PlayDelayed(float seconds) {
    Audio().Remove(*this, false);
    if (!clip || !IsActiveAndEnabled()) return;
    Audio().voices.push_back(std::make_unique<AudioModule::Voice>(
        AudioModule::Voice{.clip = clip, .source = this, .time = -std::max(seconds, 0.0f)}));
}

// Far more sounds than anybody could tell apart. Without a limit, other players in a room could ask for any number.
static constexpr size_t mostSounds = 500;

void AudioSource::PlayOneShot(AudioClipRef sound, float scale) {
    if (!sound || !IsActiveAndEnabled() || Audio().voices.size() >= mostSounds) return;
    Audio().voices.push_back(std::make_unique<AudioModule::Voice>(
        AudioModule::Voice{.clip = std::move(sound), .source = this, .isShot = true, .scale = scale}));
}

void AudioSource::PlayAt(AudioClipRef sound, Vector3 position, float volume) {
    if (!sound || Audio().voices.size() >= mostSounds) return;
    Audio().voices.push_back(std::make_unique<AudioModule::Voice>(
        AudioModule::Voice{.clip = std::move(sound), .position = position, .scale = volume}));
}

void AudioSource::Pause() {
    for (auto& voice : Audio().voices)
        if (voice->source == this) voice->paused = true;
}

void AudioSource::Unpause() {
    for (auto& voice : Audio().voices)
        if (voice->source == this) voice->paused = false;
}

void AudioSource::Stop() { Audio().Remove(*this, true); }

bool AudioSource::IsPlaying() const {
    auto& voices = Audio().voices;
    return std::any_of(voices.begin(), voices.end(),
                       [&](auto& voice) { return voice->source == this && !voice->paused; });
}

float AudioSource::Time() const {
    const AudioModule::Voice* voice = Audio().Find(*this);
    return voice ? float(std::max(voice->time, 0.0)) : 0;
}

void AudioSource::SetTime(float seconds) {
    AudioModule::Voice* voice = Audio().Find(*this);
    if (!voice) return;
    voice->time = std::clamp(seconds, 0.0f, voice->clip->Length());
    voice->moved = true;
}

void AudioSource::OnEnable() {
    if (playOnWake) Play();
}

void AudioSource::OnDisable() { Stop(); }

AudioSource& AddPlacedSound(GameObject& object, PlacedSound sound) {
    return object.AddComponent<AudioSource>([&](AudioSource& source) {
        source.clip = std::move(sound.clip);
        source.playOnWake = sound.playOnWake;
        source.loop = sound.loop;
        source.volume = sound.volume;
        source.spatialBlend = 1;
        source.minDistance = sound.minDistance;
        source.maxDistance = sound.maxDistance;
        source.group = std::move(sound.group);
    });
}

}  // namespace engine
