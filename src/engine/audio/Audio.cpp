#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/VoicePacket.h"
#include "engine/audio/VoiceSpeaker.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"

namespace engine {

constexpr float softest = 0.001f;  // the smallest gain that can be heard

AudioModule& Audio() { return World::Current().Module<AudioModule>(); }

AudioModule::AudioModule() = default;
AudioModule::~AudioModule() = default;

static std::unique_ptr<SoundDevice> Open(SoundDevice::Output output) {
    try {
        return std::make_unique<SoundDevice>(output);
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("no sound: ") + error.what());
        return nullptr;
    }
}

bool AudioModule::OpenDevice() {
    device = Open(SoundDevice::Output::Speakers);
    SetVolume(volume);
    return bool(device);
}

bool AudioModule::OpenRecorder() {
    device = Open(SoundDevice::Output::Memory);
    SetVolume(volume);
    return bool(device);
}

std::vector<float> AudioModule::Record(double seconds) {
    return device->Render(int(std::lround(seconds * SoundDevice::renderRate)));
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
    const auto ends = [&](auto& voice) { return voice->source == &source && (withShots || !voice->isShot); };
    for (auto& voice : voices) {
        if (!voice->playing.voice || !ends(voice)) continue;
        const auto heir = std::find_if(voices.begin(), voices.end(), [&](auto& other) {
            return voice->equalGroup != 0 && other->equalGroup == voice->equalGroup && !ends(other);
        });
        if (heir == voices.end())
            device->Stop(voice->playing.voice);
        else
            (*heir)->playing = voice->playing;
    }
    std::erase_if(voices, ends);
}

bool AudioModule::Voice::Loops() const { return source && source->loop && !isShot; }

// Opens another device after the present one has gone. All sounds go on there.
void AudioModule::ReplaceDevice() {
    constexpr double pause = 2;  // seconds until the desktop's sound service may be back
    const double now = Time().RealNow();
    if (device && device->IsGone()) {
        device.reset();
        for (auto& voice : voices) voice->playing = {};
        for (Speech& speech : speeches) speech.deviceStream = 0;
        nextTry = now + pause;
    }
    if (device || now < nextTry) return;
    nextTry = now + pause;
    OpenDevice();
}

// Sounds go on by the clock, whatever a device does.
void AudioModule::ReadInput() {
    const float seconds = Time().RealDelta();
    ReplaceDevice();
    if (device) device->Update(seconds);
    std::erase_if(voices, [&](auto& voice) {
        const AudioSource* source = voice->source.Get();
        if (voice->paused) return false;
        const float length = voice->clip->Length();
        voice->time += voice->time < 0 ? seconds : seconds * (source ? source->pitch : 1);
        if (voice->time < length) return false;
        if (voice->Loops() && length > 0) {
            voice->time = std::fmod(voice->time, length);
            return false;
        }
        if (voice->playing.voice) device->LetEnd(voice->playing.voice);
        return true;
    });
    for (Speech& speech : speeches) speech.left -= seconds;
    constexpr double pause = 5;  // seconds of silence after which a speaker's stream ends
    std::erase_if(speeches, [&](Speech& speech) {
        if (speech.speaker && speech.left > -pause) return false;
        if (speech.deviceStream) device->StopStream(speech.deviceStream);
        return true;
    });
}

AudioModule::Heard AudioModule::Hear(float gain, const Reach& reach) const {
    // Without ears, only sounds that are the same everywhere can be heard.
    if (!ears) return {gain * (1 - reach.blend)};
    if (reach.blend <= 0) return {gain};
    const float near = std::max(reach.minDistance, 0.01f), far = std::max(reach.maxDistance, near);
    const Vector3 way = facing.Inverse() * (reach.position - ears->Position());
    const float distance = way.Length();
    float arrives = near / std::clamp(distance, near, far);
    if (reach.end > 0) arrives *= std::clamp(3 * (1 - distance / reach.end), 0.0f, 1.0f);
    // Right at the ears a sound has no direction.
    const Vector3 direction = way.Normalized() * std::min(1.0f, distance / near) * reach.blend;
    return {gain * (1 + reach.blend * (arrives - 1)), distance, direction};
}

AudioModule::Heard AudioModule::Hear(const Voice& voice) const {
    const float end = voice.clip->reach;
    const AudioSource* source = voice.source.Get();
    if (!source) return Hear(voice.scale, {.position = voice.position, .end = end});
    const float gain = source->mute ? 0 : source->volume * std::pow(10.0f, GroupLevel(source->group) / 20);
    return Hear(gain * voice.scale, {source->transform.Position(), source->spatialBlend, source->minDistance,
                                     source->maxDistance, end > 0 ? end : 2 * source->maxDistance});
}

void AudioModule::FindEars() {
    ears = nullptr;
    for (AudioListener* listener : FindComponents<AudioListener>())
        if (listener->Enabled()) ears = listener->transform;
    const Camera* eyes = Camera::OnScreen();
    // At the controls of an aircraft, for example, no listener is on.
    if (!ears && eyes) ears = eyes->transform;
    if (ears) facing = (eyes ? eyes->transform : *ears).Rotation();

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
}

// Equal sounds that begin together, as when ten fighters strike at once, add up to far more than as many different
// ones. So only the nearest of them is played, a little louder.
void AudioModule::PlayEqualSoundsOnce() {
    std::map<std::pair<const AudioClip*, double>, std::vector<std::pair<Heard, Voice*>>> beginning;
    for (auto& voice : voices) {
        if (voice->playing.voice || voice->equalGroup || voice->paused || voice->time < 0 || voice->Loops()) continue;
        if (const Heard heard = Hear(*voice); heard.gain >= softest && CanStart(*voice))
            beginning[{voice->clip.get(), voice->time}].emplace_back(heard, voice.get());
    }
    for (auto& [sound, equal] : beginning) {
        if (equal.size() < 2) continue;
        const auto nearest = std::max_element(equal.begin(), equal.end(), [](auto& one, auto& other) {
            return std::pair(one.first.gain, -one.first.distance) < std::pair(other.first.gain, -other.first.distance);
        });
        ++lastEqualGroup;
        for (auto& [heard, voice] : equal) voice->equalGroup = lastEqualGroup;
        Begin(*nearest->second);
        nearest->second->playing.loudness = std::min(1.4f, 0.9f + 0.1f * float(equal.size()));
    }
}

// Equal loops, such as those of rockets that fly apart, are heard each from its own place. So all are turned down until
// together they are hardly louder than the nearest. Loops of vehicles have a pitch of their own, and stay as they are.
void AudioModule::TurnDownLoops() {
    struct Equals {
        float nearest = 0;
        std::map<double, float> inStep;  // gains by time: loops that began together add up, the others only partly
        std::vector<Voice*> voices;
    };
    std::map<const AudioClip*, Equals> equals;
    for (auto& voice : voices) {
        if (!voice->Loops() || voice->paused || voice->time < 0 || voice->source->pitch != 1) continue;
        const float gain = Hear(*voice).gain;
        if (gain < softest) continue;
        Equals& same = equals[voice->clip.get()];
        same.nearest = std::max(same.nearest, gain);
        same.inStep[voice->time] += gain;
        same.voices.push_back(voice.get());
    }
    const float step = Time().RealDelta() / 0.1f;
    for (auto& [clip, same] : equals) {
        float sum = 0;
        for (const auto& [time, gain] : same.inStep) sum += gain * gain;
        const float share = std::min(1.0f, 1.4f * same.nearest / std::sqrt(sum));
        for (Voice* voice : same.voices)
            voice->share = voice->playing.voice ? Math::MoveTowards(voice->share, share, step) : share;
    }
}

bool AudioModule::CanStart(Voice& voice) const {
    const bool can = device->CanStart(*voice.clip);
    voice.isLate |= !can;
    return can;
}

void AudioModule::Begin(Voice& voice) {
    voice.moved = false;
    // A bang whose samples come a moment late is played from its start, as the rest of one is no bang.
    const bool isWhole = voice.isLate && !voice.Loops() && voice.time < 0.3;
    const double from = isWhole ? 0 : voice.time;
    voice.playing = {.voice = device->Start(voice.clip, from),
                     .pitch = 1 + random.Range(-voice.clip->variety, voice.clip->variety),
                     // A sound that begins in its middle fades in; the start of a clip is silent by itself.
                     .fade = voice.Loops() || from > 0.02 ? 0.0f : 1.0f};
}

void AudioModule::Play(Voice& voice) {
    const Heard heard = Hear(voice);
    Playing& playing = voice.playing;
    if (!playing.voice) {
        if (voice.equalGroup || voice.paused || heard.gain < softest || !CanStart(voice)) return;
        Begin(voice);
        if (!playing.voice) return;  // too many at once: this one is not heard
    } else if (voice.Loops() && heard.gain < softest / 2) {
        device->Stop(std::exchange(playing.voice, 0));
        return;
    } else {
        constexpr float fadeTime = 0.06f;
        const float step = Time().RealDelta() / fadeTime;
        playing.fade =
            voice.paused ? std::max(-1.0f, playing.fade - step) : std::min(1.0f, std::max(0.0f, playing.fade) + step);
    }
    if (std::exchange(voice.moved, false)) device->SetTime(playing.voice, voice.time);
    const float fade = std::max(0.0f, playing.fade);
    device->Place(playing.voice, heard.gain * playing.loudness * voice.share * fade * fade, heard.direction);
    device->Shape(playing.voice, playing.pitch * (voice.source ? voice.source->pitch : 1), voice.Loops());
    device->SetPaused(playing.voice, playing.fade <= -1);
}

void AudioModule::Play(Speech& speech) {
    if (!speech.deviceStream) speech.deviceStream = device->StartStream();
    const auto arrived = std::exchange(speech.arrived, {});
    const VoiceSpeaker* speaker = speech.speaker.Get();
    if (!speech.deviceStream || !speaker) return;
    const Heard heard = Hear(speaker->volume, {speaker->transform.Position(), speaker->spatialBlend,
                                               speaker->minDistance, speaker->maxDistance});
    device->Place(speech.deviceStream, heard.gain, heard.direction);
    for (auto& samples : arrived) device->Queue(speech.deviceStream, samples, VoicePacket::rate);
}

void AudioModule::EndFrame() {
    if (!device) return;
    FindEars();
    PlayEqualSoundsOnce();
    TurnDownLoops();
    for (auto& voice : voices)
        if (voice->time >= 0) Play(*voice);
    for (Speech& speech : speeches) Play(speech);
}

}  // namespace engine
