#include "actors/powers/RocketProjectile.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "scene/FX.h"
#include "weapons/Pool.h"

namespace game {

void RocketProjectile::Initialize(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith, float damage,
                                  uint32_t layers) {
    _pool = pool;
    _damage = damage;
    _attackLayers = layers;
    for (const auto& own : _colliders)
        for (const auto& other : ignoreCollisionWith)
            if (own && other) Physics().IgnoreCollision(*own, *other);
}

void RocketProjectile::Launch(Vector3 direction) {
    _model->SetActive(true);
    initialDirection = direction;
    transform.SetForward(direction);
    _startTime = Time().RealNow();
    _moving = true;
}

void RocketProjectile::Update() {
    if (!_moving) return;
    if (Time().RealNow() - _startTime >= _explosionDelay) return Explode();
    transform.SetPosition(transform.Position() + initialDirection * _speed * Time().Delta());
}

void RocketProjectile::OnTriggerEnter(Collider& other) {
    if (!_moving || other.IsTrigger()) return;  // after the explosion the rocket only waits for the effect to end
    for (const Collider* each : Physics().OverlapSphere(transform.Position(), _attackRadius, _attackLayers))
        if (auto* actor = each->GetComponentInParent<CombatActorBase>(); actor && actor->health && !HasFired(*actor))
            actor->health->TakeHit({.amount = _damage, .by = _pool});
    Explode();
}

// The actor that fired the rocket isn't hurt, as giants stand within the blast of everything that explodes at their
// feet.
bool RocketProjectile::HasFired(const CombatActorBase& actor) const { return _pool && _pool->actor == &actor; }

void RocketProjectile::Explode() {
    _moving = false;
    _model->SetActive(false);
    if (!_explosionFx) return OnDie();
    if (FX* effect = _explosionFx->GetComponent<FX>())
        effect->Initialize([rocket = Ref<RocketProjectile>(*this)] {
            if (rocket) rocket->OnDie();
        });
    Transform& blast = _explosionFx->GetTransform();
    blast.SetParent(nullptr);
    blast.SetPosition(transform.Position());
    _explosionFx->SetActive(false);
    _explosionFx->SetActive(true);
}

// The effect has left the rocket's object, and plays to its end.
void RocketProjectile::OnDestroy() {
    if (_explosionFx) Destroy(*_explosionFx, 3);
}

void RocketProjectile::OnDie() {
    if (_pool)
        _pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

}  // namespace game
