#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/AudioManagerService.h"
#include "weapons/kit/Bootstraper.h"
#include "weapons/kit/GameModeService.h"

namespace game {

using namespace Ombrevo::Kestrune;

template <class Locator> void KitBootstraper<Locator>::Initialize() {
    initialized = true;
    Locator::Initialize();
    Locator::Current().template Register<IGameModeService>(std::make_shared<GameModeService>());
    auto& object = GameObject::Create("Sound Manager");
    object.KeepAcrossScenes();
    // The scene owns the component; it lives as long as the world.
    auto& sounds = object.AddComponent<AudioManagerService>();
    Locator::Current().template Register<IAudioManagerService>(
        std::shared_ptr<IAudioManagerService>(&sounds, [](IAudioManagerService*) {}));
}

template class KitBootstraper<Ombrevo::Kestrune::ServiceLocator>;
template class KitBootstraper<OmbrevoCOnline::Kestrune::ServiceLocator>;

namespace Ombrevo::Kestrune {

CharacterBehaviour* GameModeService::GetPlayerCharacter() {
    if (!playerCharacter) playerCharacter = Ref<CharacterBehaviour>(FindComponent<CharacterBehaviour>(true));
    return playerCharacter.Get();
}

CharacterBehaviour* CharacterOf(const Component& part) {
    if (auto* character = part.GetComponentInParent<CharacterBehaviour>(true)) return character;
    return Bootstraper::Get<IGameModeService>().GetPlayerCharacter();
}

void AudioManagerService::PlayOneShot(AudioClipRef clip, AudioSettings settings) {
    if (!clip) return;
    auto& object = GameObject::Create("Audio Source -> " + clip->name);
    auto& source = object.AddComponent<AudioSource>();
    source.volume = settings.volume;
    source.spatialBlend = settings.spatialBlend;
    source.PlayOneShot(std::move(clip));
    if (settings.automaticCleanup) StartRoutine(RemoveWhenSilent(source));
}

void AudioManagerService::PlayOneShotDelayed(AudioClipRef clip, AudioSettings settings, float delay) {
    StartRoutine(PlayLater(std::move(clip), settings, delay));
}

Routine AudioManagerService::PlayLater(AudioClipRef clip, AudioSettings settings, float delay) {
    co_await Seconds(delay);
    PlayOneShot(clip, settings);
}

Routine AudioManagerService::RemoveWhenSilent(Ref<AudioSource> source) {
    while (source && source->IsPlaying()) co_await NextFrame();
    if (source) DestroyNow(source->gameObject);
}

}  // namespace Ombrevo::Kestrune

}  // namespace game
