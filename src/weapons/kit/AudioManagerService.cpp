/*
 * Gives each sound a new object with its own audio source, so that sounds can overlap with
 * different volumes and blends. Coroutines handle the delay before a sound and the removal after
 * it.
 */
#include "weapons/kit/AudioManagerService.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"

namespace game::Ombrevo::Kestrune {

void AudioManagerService::PlayOneShot(AudioClipRef clip, AudioSettings settings) {
    if (!clip) return;
    auto& object = GameObject::Create("Audio Source -> " + clip->name);
    auto& source = object.AddComponent<AudioSource>();
    source.volume = settings.volume;
    source.spatialBlend = settings.spatialBlend;
    // The clip is moved only here, because the object's name above still needs it.
    source.PlayOneShot(std::move(clip));
    if (settings.automaticCleanup) StartRoutine(RemoveWhenSilent(source));
}

void AudioManagerService::PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) {
    StartRoutine(PlayLater(std::move(clip), settings, delay));
}

// Takes its arguments by value: the coroutine outlives the call that starts it, and references
// could dangle after the wait.
Routine AudioManagerService::PlayLater(AudioClipRef clip, AudioSettings settings, float delay) {
    co_await Seconds(delay);
    PlayOneShot(clip, settings);
}

Routine AudioManagerService::RemoveWhenSilent(Ref<AudioSource> source) {
    while (source && source->IsPlaying()) co_await NextFrame();
    // The loop also ends when the source itself is gone, and then there is nothing left to remove.
    if (source) DestroyNow(source->gameObject);
}

}  // namespace game::Ombrevo::Kestrune
