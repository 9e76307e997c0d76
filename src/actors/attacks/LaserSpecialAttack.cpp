#include "actors/attacks/LaserSpecialAttack.h"

#include <algorithm>
#include <utility>

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/Moves.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "player/CharacterHealth.h"
#include "player/PlayerBody.h"

namespace game {

void LaserSpecialAttack::Start() {
    SpecialAttack::Start();
    _animator = GetComponentInParent<ActorAnimator>(true);
}

void LaserSpecialAttack::Update() {
    if (!IsPlaying) return;
    if (Time().RealNow() - _startTime > _duration) return FinishAttack();
    if (!std::exchange(aimed, false)) beams.Show(false);  // Tick is not called any more: there is no target left
}

void LaserSpecialAttack::StartAttack(Transform* target) {
    SpecialAttack::StartAttack(target);
    _lastDamameDealtTime = Time().RealNow();
    _startedIntervalTimer = false;
    if (_sourceCombatActor) _sourceCombatActor->animFighting = false;
    if (_animator && !_animationName.empty()) _animator->SetTrigger(_animationName);
    beams.Show(true);
    if (_sfx) _sfx->Play();
}

void LaserSpecialAttack::Tick(Transform* target) {
    SpecialAttack::Tick(target);
    if (!IsPlaying || !_sourceCombatActor) return;
    aimed = true;
    const QelRagdoll* ragdoll = _sourceCombatActor->Ragdoll();
    if (!target || (ragdoll && ragdoll->State() != RagdollState::Animated)) return beams.Show(false);
    if (beams.Burn(*_sourceCombatActor, *target) > 0) Damage(*target);
}

void LaserSpecialAttack::Damage(Transform& target) {
    const double now = Time().RealNow();
    if (now - _lastDamameDealtTime < _attacksInterval) return;
    _lastDamameDealtTime = now;
    bool alive = true;
    if (auto* health = target.GetComponent<CombatActorHealth>()) {
        health->TakeHit({.amount = _damagePerTime, .by = *this});
        alive = health->currentHp > 0;
    } else if (auto* body = target.GetComponentInParent<PlayerBody>()) {
        body->TakeHit({.amount = _damagePerTime, .from = "Laser", .by = *this});
        alive = body->IsAlive();
    } else if (auto* gunner = target.GetComponentInParent<CharacterHealth>()) {  // a player who mans a weapon
        gunner->TakeDamage(_damagePerTime, &gameObject);
        alive = gunner->Alive();
    }
    if (!alive) FinishAttack();
}

void LaserSpecialAttack::FinishAttack() {
    SpecialAttack::FinishAttack();
    beams.Show(false);
    if (_sfx) _sfx->Stop();
    if (_animator && _sourceCombatActor && !_sourceCombatActor->dead) _animator->SetTrigger("Idle");
}

static const MoveMaker beamAttack("LaserSpecialAttack", [](const MoveSite& site) {
    auto& attack = site.AddAttack<LaserSpecialAttack>();
    attack._animationName = "Special";
    if (site.row.damage > 0) attack._damagePerTime = site.row.damage * site.size;
    for (int i = 0; i < std::max(site.row.count, 1); ++i) {
        Transform& from = site.PointAt(site.row.at);
        const float aside = float(i) - float(site.row.count - 1) / 2;
        if (site.row.count > 1) from.SetPosition(from.Position() + Vector3::Right * (0.2f * site.size * aside));
        attack.beams.lasers.push_back(site.Beam(from));
    }
    attack.beams.vorlimHeight = 1.2f;
    attack.beams.aimController = site.object.AddChild("Aim").GetTransform();
    attack._sfx = site.Sound(site.row.sound);
});

}  // namespace game
