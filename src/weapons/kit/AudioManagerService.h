#pragma once

#include "core/ServiceLocator.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

struct AudioSettings {
    // Removes the sound's object when it has ended; otherwise it stays until the scene is closed.
    bool automaticCleanup = true;
    float volume = 1;
    float spatialBlend = 0;  // 0: the same everywhere, 1: comes from its place
};

// Plays single sounds for weapons, attachments and animations.
class IAudioManagerService : public IGameService {
public:
    virtual void PlayOneShot(AudioClipRef clip, AudioSettings settings = {}) = 0;
    virtual void PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) = 0;  // game seconds
};

// Plays each sound on an object of its own. This component's object stays through scene changes.
class AudioManagerService : public Component, public IAudioManagerService {
public:
    void PlayOneShot(AudioClipRef clip, AudioSettings settings = {}) override;
    void PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) override;

private:
    Routine PlayLater(AudioClipRef clip, AudioSettings settings, float delay);
    Routine RemoveWhenSilent(Ref<AudioSource> source);
};

}  // namespace game::Ombrevo::Kestrune
