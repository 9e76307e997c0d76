#include "actors/attacks/BonecaSpecialAttack.h"

#include "actors/ActorAnimator.h"
#include "actors/Moves.h"
#include "engine/base/World.h"

namespace game {

void BonecaSpecialAttack::Update() {
    if (IsPlaying && Time().RealNow() - _startTime > _duration) FinishAttack();
}

void BonecaSpecialAttack::StartAttack(Transform* target) {
    MovingBuffSpecialAttack::StartAttack(target);
    _playIdleAnimationDelayed.Stop();
    _playIdleAnimationDelayed = StartRoutine(PoseLater());
}

Routine BonecaSpecialAttack::PoseLater() {
    co_await RealSeconds(1);
    if (_actorAnimator) _actorAnimator->SetTrigger(_idleAnimation);
}

void BonecaSpecialAttack::FinishAttack() {
    MovingBuffSpecialAttack::FinishAttack();
    _playIdleAnimationDelayed.Stop();
}

static const MoveMaker posingRush("BonecaSpecialAttack",
                                  [](const MoveSite& site) { site.SetUpRush(site.AddAttack<BonecaSpecialAttack>()); });

}  // namespace game
