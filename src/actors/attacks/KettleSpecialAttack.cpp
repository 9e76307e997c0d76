#include "actors/attacks/KettleSpecialAttack.h"

#include "actors/Moves.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"

namespace game {

static void Sound(const Ref<AudioSource>& source, bool on) {
    if (!source) return;
    source->gameObject.SetActive(on);
    if (on) source->Play();
}

void KettleSpecialAttack::StartAttack(Transform* target) {
    SpawningEffectAttack::StartAttack(target);
    if (_boilingEffects) _boilingEffects->SetActive(true);
    Sound(_sfx, true);
    Sound(_loopSound, false);
    _playWhistleSFX.Stop();
    _playWhistleSFX = StartRoutine(Whistle());
}

Routine KettleSpecialAttack::Whistle() {
    co_await RealSeconds(0.1f);
    Sound(_sfx2, true);
}

void KettleSpecialAttack::SpawnEffect() {
    SpawningEffectAttack::SpawnEffect();
    if (_boilingEffects) _boilingEffects->SetActive(false);
    Sound(_sfx, false);
}

void KettleSpecialAttack::FinishAttack() {
    SpawningEffectAttack::FinishAttack();
    _playWhistleSFX.Stop();
    Sound(_sfx, false);
    Sound(_sfx2, false);
    if (_boilingEffects) _boilingEffects->SetActive(false);
    Sound(_loopSound, true);
}

static const MoveMaker boiling("KettleSpecialAttack", [](const MoveSite& site) {
    auto& attack = site.AddAttack<KettleSpecialAttack>();
    site.SetUpSpawning(attack);
    attack._boilingEffects = site.Effect(site.row.effect, site.FrontOf(site.row.at));
    attack._sfx = site.Sound("steam");
    attack._sfx2 = site.Sound("squeak.small");
    attack._loopSound = site.Sound("stream", true);
    attack._loopSound->volume = 0.12f;
});

}  // namespace game
