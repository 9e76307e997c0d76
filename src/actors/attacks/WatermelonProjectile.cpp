#include "actors/attacks/WatermelonProjectile.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "player/PlayerBody.h"

namespace game::SpecialAttacks {

void WatermelonProjectile::Wake() {
    for (const auto& piece : _pieces) {
        if (!piece) continue;
        piece->SetKinematic(true);
        piece->gameObject.SetActive(false);
    }
}

void WatermelonProjectile::Initialize(CombatActorBase* source, Transform* target) {
    SpecialEffect::Initialize(source, target);
    transform.SetParent(nullptr);
    _effectStartTime = Time().Now();
    if (_collider) _collider->SetEnabled(true);
    _initialized = true;
}

void WatermelonProjectile::Update() {
    if (!_initialized || _hasExploded || !_target) return;
    const Vector3 way = _target->Position() + Vector3::Up - transform.Position();
    transform.SetPosition(transform.Position() + way.Normalized() * _speed * Time().Delta());
    if (_watermelonModel) _watermelonModel->GetTransform().Rotate(_rotationSpeed * Time().Delta());
    if (Time().Now() - _effectStartTime > _duration) Destroy(gameObject);
}

void WatermelonProjectile::OnTriggerEnter(Collider& other) {
    if (!_initialized || _hasExploded || other.IsTrigger()) return;
    constexpr double throwing = 0.1;  // seconds in which the fruit may touch the ground below the hand
    if (other.Layer() == Layer::Default && Time().Now() - _effectStartTime < throwing) return;
    const auto* actor = other.GetComponentInParent<CombatActorBase>();
    if (!actor || actor != _sourceActor) Explode(other);
}

void WatermelonProjectile::Explode(Collider& struck) {
    _hasExploded = true;
    Damage(struck);
    if (_explosionFx) _explosionFx->SetActive(true);
    if (_hitSFX) _hitSFX->Play();
    if (_watermelonModel) _watermelonModel->SetActive(false);
    for (const auto& piece : _pieces) {
        if (!piece) continue;
        piece->gameObject.SetActive(true);
        piece->SetKinematic(false);
        piece->AddExplosionForce(_explosionForce, transform.Position(), _explosionRadius, 0, ForceMode::Impulse);
    }
    StartRoutine(Vanish());
}

Routine WatermelonProjectile::Vanish() {
    co_await RealSeconds(4);
    Destroy(gameObject);
}

void WatermelonProjectile::Damage(Collider& struck) {
    Hit hit = HitOf(_damage, "Watermelon");
    hit.countsForPlayer = false;
    if (auto* actor = struck.GetComponentInParent<CombatActorBase>()) {
        if (actor != _sourceActor && actor->health) actor->health->TakeHit(hit);
    } else if (auto* player = PlayerBody::Above(struck)) {
        player->TakeHit(hit);
    }
}

}  // namespace game::SpecialAttacks
