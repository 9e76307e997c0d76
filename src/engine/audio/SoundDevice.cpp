#include "engine/audio/SoundDevice.h"

#include <AL/al.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/data/Files.h"

namespace engine {

// The functions for effects are found at run time; without them there is no reverb.
static struct {
    LPALGENEFFECTS genEffects;
    LPALDELETEEFFECTS deleteEffects;
    LPALEFFECTI effecti;
    LPALEFFECTF effectf;
    LPALGENAUXILIARYEFFECTSLOTS genSlots;
    LPALDELETEAUXILIARYEFFECTSLOTS deleteSlots;
    LPALAUXILIARYEFFECTSLOTI sloti;
    LPALAUXILIARYEFFECTSLOTF slotf;
} efx;

// Sets a pointer to a function that not every version of the library has.
template <class Function> static void Find(Function& function, void* found) {
    function = reinterpret_cast<Function>(found);
}

SoundDevice::SoundDevice(Output output) : output(output) {
    setenv("ALSOFT_CONF", Files::Asset("platform/sound.conf").c_str(), 0);  // the library reads it when it starts
    if (output == Output::Memory) {
        LPALCLOOPBACKOPENDEVICESOFT open = nullptr;
        Find(open, alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        device = open ? open(nullptr) : nullptr;
    } else {
        device = alcOpenDevice(nullptr);
    }
    if (!device) throw std::runtime_error("there is no sound device");
    constexpr ALCint plainFloats[] = {ALC_FORMAT_CHANNELS_SOFT,
                                      ALC_STEREO_SOFT,
                                      ALC_FORMAT_TYPE_SOFT,
                                      ALC_FLOAT_SOFT,
                                      ALC_FREQUENCY,
                                      renderRate,
                                      ALC_HRTF_SOFT,
                                      ALC_FALSE,
                                      ALC_OUTPUT_LIMITER_SOFT,
                                      ALC_FALSE,
                                      0};
    context = alcCreateContext(device, output == Output::Memory ? plainFloats : nullptr);
    if (!context || !alcMakeContextCurrent(context)) {
        alcCloseDevice(device);
        throw std::runtime_error("the sound device cannot be used");
    }
    // AudioModule works out how the distance changes the loudness.
    alDistanceModel(AL_NONE);
    if (alcIsExtensionPresent(device, "ALC_EXT_EFX")) {
        const auto load = [](auto& function, const char* name) { Find(function, alGetProcAddress(name)); };
        load(efx.genEffects, "alGenEffects");
        load(efx.deleteEffects, "alDeleteEffects");
        load(efx.effecti, "alEffecti");
        load(efx.effectf, "alEffectf");
        load(efx.genSlots, "alGenAuxiliaryEffectSlots");
        load(efx.deleteSlots, "alDeleteAuxiliaryEffectSlots");
        load(efx.sloti, "alAuxiliaryEffectSloti");
        load(efx.slotf, "alAuxiliaryEffectSlotf");
        efx.genEffects(1, &effect);
        efx.effecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
        efx.genSlots(1, &effectSlot);
    }
}

SoundDevice::~SoundDevice() {
    if (effectSlot) {
        efx.deleteSlots(1, &effectSlot);
        efx.deleteEffects(1, &effect);
    }
    // Voices and buffers go with the context.
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

bool SoundDevice::IsGone() const {
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

unsigned SoundDevice::BufferOf(const AudioClipRef& clip) {
    Buffer& buffer = buffers[clip.get()];
    if (buffer.clip.lock() == clip) return buffer.id;
    // A new clip may lie where a dropped one lay.
    if (buffer.id) alDeleteBuffers(1, &buffer.id);
    alGenBuffers(1, &buffer.id);
    alBufferData(buffer.id, clip->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, clip->Samples().data(),
                 ALsizei(clip->Samples().size() * sizeof(int16_t)), clip->rate);
    buffer.clip = clip;
    return buffer.id;
}

bool SoundDevice::CanStart(const AudioClip& clip) const {
    if (output == Output::Memory || clip.IsMade()) return true;
    clip.Prepare();
    return false;
}

int SoundDevice::Start(const AudioClipRef& clip, double time) {
    ALuint voice = 0;
    alGetError();
    alGenSources(1, &voice);
    if (alGetError() != AL_NO_ERROR) return 0;
    alSourcei(voice, AL_BUFFER, ALint(BufferOf(clip)));
    alSourcei(voice, AL_SOURCE_RELATIVE, AL_TRUE);
    if (effectSlot) alSource3i(voice, AL_AUXILIARY_SEND_FILTER, ALint(effectSlot), 0, AL_FILTER_NULL);
    alSourcef(voice, AL_SEC_OFFSET, float(time));
    return int(voice);
}

void SoundDevice::Place(int voice, float gain, Vector3 direction) {
    alSourcef(voice, AL_GAIN, std::max(0.0f, gain));
    // The device looks along negative z.
    alSource3f(voice, AL_POSITION, direction.x, direction.y, -direction.z);
}

void SoundDevice::Shape(int voice, float pitch, bool loop) {
    alSourcef(voice, AL_PITCH, std::clamp(pitch, 0.01f, 8.0f));
    alSourcei(voice, AL_LOOPING, loop);
    ALint state;
    alGetSourcei(voice, AL_SOURCE_STATE, &state);
    if (state == AL_INITIAL) alSourcePlay(voice);
}

void SoundDevice::SetTime(int voice, double time) { alSourcef(voice, AL_SEC_OFFSET, float(time)); }

void SoundDevice::SetPaused(int voice, bool paused) {
    ALint state;
    alGetSourcei(voice, AL_SOURCE_STATE, &state);
    if (paused && state == AL_PLAYING) alSourcePause(voice);
    if (!paused && state == AL_PAUSED) alSourcePlay(voice);
}

void SoundDevice::Forget(int voice) {
    const auto id = ALuint(voice);
    alSourceStop(id);
    alDeleteSources(1, &id);
}

// Fades the voice out, as a wave that is cut off clicks: the library smooths a change of the gain, but no stop.
void SoundDevice::Stop(int voice) {
    alSourcef(voice, AL_GAIN, 0);
    fading.emplace_back(voice, 0.05f);
}

void SoundDevice::LetEnd(int voice) {
    alSourcei(voice, AL_LOOPING, AL_FALSE);
    ending.push_back(voice);
}

int SoundDevice::StartStream() {
    ALuint stream = 0;
    alGetError();
    alGenSources(1, &stream);
    if (alGetError() != AL_NO_ERROR) return 0;
    alSourcei(stream, AL_SOURCE_RELATIVE, AL_TRUE);
    return int(stream);
}

void SoundDevice::DropPlayed(int stream) {
    ALint played = 0;
    alGetSourcei(stream, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer;
        alSourceUnqueueBuffers(stream, 1, &buffer);
        alDeleteBuffers(1, &buffer);
    }
}

void SoundDevice::Queue(int stream, const std::vector<int16_t>& samples, int rate) {
    ALint waiting = 0, state = 0;
    alGetSourcei(stream, AL_SOURCE_STATE, &state);
    DropPlayed(stream);
    if (state == AL_STOPPED) alSourceRewind(stream);  // otherwise all that is queued after a pause counts as played
    ALuint buffer;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_MONO16, samples.data(), ALsizei(samples.size() * sizeof(int16_t)), rate);
    alSourceQueueBuffers(stream, 1, &buffer);
    constexpr int enoughToBegin = 3;
    alGetSourcei(stream, AL_BUFFERS_QUEUED, &waiting);
    if (state != AL_PLAYING && waiting >= enoughToBegin) alSourcePlay(stream);
}

void SoundDevice::StopStream(int stream) {
    alSourceStop(stream);
    DropPlayed(stream);
    Forget(stream);
}

void SoundDevice::SetVolume(float volume) { alListenerf(AL_GAIN, std::max(0.0f, volume)); }

void SoundDevice::SetReverb(float decay, float level) {
    if (!effectSlot) return;
    if (level > 0 && decay != reverbDecay) {
        efx.effectf(effect, AL_REVERB_DECAY_TIME, std::clamp(decay, 0.1f, 20.0f));
        efx.sloti(effectSlot, AL_EFFECTSLOT_EFFECT, ALint(effect));
        reverbDecay = decay;
    }
    if (level != reverbLevel || reverbDecay == 0)
        efx.slotf(effectSlot, AL_EFFECTSLOT_GAIN, std::clamp(level, 0.0f, 1.0f));
    reverbLevel = level;
}

void SoundDevice::Update(float seconds) {
    std::erase_if(ending, [](int voice) {
        ALint state;
        alGetSourcei(voice, AL_SOURCE_STATE, &state);
        if (state == AL_PLAYING) return false;
        Forget(voice);
        return true;
    });
    std::erase_if(fading, [=](auto& voice) {
        if ((voice.second -= seconds) > 0) return false;
        Forget(voice.first);
        return true;
    });
    std::erase_if(buffers, [](auto& entry) {
        if (!entry.second.clip.expired()) return false;
        alGetError();
        alDeleteBuffers(1, &entry.second.id);
        return alGetError() == AL_NO_ERROR;  // a voice may still play it
    });
}

std::vector<float> SoundDevice::Render(int moments) {
    static LPALCRENDERSAMPLESSOFT render = nullptr;
    if (!render) Find(render, alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    std::vector<float> heard(size_t(moments) * 2);
    render(device, heard.data(), moments);
    return heard;
}

}  // namespace engine
