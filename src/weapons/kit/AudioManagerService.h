#pragma once

#include "core/ServiceLocator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

struct AudioSettings {
    bool automaticCleanup = true;  // the sound's object goes when it has finished, not with the scene
    float volume = 1;
    float spatialBlend = 0;  // 0: flat, 1: from its place
};

// Plays single sounds of weapons, attachments and animations.
class IAudioManagerService : public IGameService {
public:
    virtual void PlayOneShot(AudioClipRef clip, AudioSettings settings = {}) = 0;
    virtual void PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) = 0;  // game seconds
};

// Gives every sound an object of its own in the scene. Stands on an object that survives scene changes.
class AudioManagerService : public Component, public IAudioManagerService {
public:
    void PlayOneShot(AudioClipRef clip, AudioSettings settings = {}) override;
    void PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) override;

private:
    Routine PlayLater(AudioClipRef clip, AudioSettings settings, float delay);
    Routine RemoveWhenSilent(Ref<AudioSource> source);
};

}  // namespace game::Ombrevo::Kestrune
