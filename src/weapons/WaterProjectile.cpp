/*
 * Flies a pooled projectile forward until it touches something on its layers, then reports the
 * place, shows the splash and goes back to the pool. SetCallback arms it for each flight; after a
 * hit it ignores contacts until that is called again. The splash object is a child in flight and
 * is detached to play.
 */
#include "weapons/WaterProjectile.h"

#include <utility>

#include "actors/CombatActorBase.h"
#include "core/Ground.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/Pool.h"

namespace game {

void WaterProjectile::Wake() { _rb = GetComponent<Body>(); }

void WaterProjectile::SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) {
    _pool = pool;
    for (const auto& own : _colliders)
        for (const auto& other : ignoreCollisionWith)
            if (own && other) Physics().IgnoreCollision(*own, *other);
}

void WaterProjectile::SetCallback(std::function<void(Vector3)> splash) {
    _exploded = false;
    OnSplash = std::move(splash);
}

void WaterProjectile::OnDie() {
    if (_pool)
        _pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

void WaterProjectile::OnEnable() {
    StartRoutine(DieInTime());
    // The pool is expected below its owner, so the thrower can be found among the pool's parents.
    if (!actor && _pool) actor = _pool->GetComponentInParent<CombatActorBase>(true);
    if (!puddleFx) return;
    puddleFx->gameObject.SetActive(false);
    puddleFx->SetParent(&transform);
}

Routine WaterProjectile::DieInTime() {
    co_await Seconds(5);
    OnDie();
}

// Lets the last splash play to its end.
void WaterProjectile::OnDestroy() {
    if (puddleFx) Destroy(puddleFx->gameObject, 3);
}

void WaterProjectile::PhysicsStep() {
    // Setting the velocity in each step keeps the flight straight and even, whatever gravity or
    // contacts did to it.
    if (!_exploded && _rb) _rb->SetVelocity(transform.Forward() * _speed);
}

void WaterProjectile::OnTriggerEnter(Collider& other) {
    if (_exploded || other.IsTrigger()) return;
    if (!actor) {
        ShowSplash(transform.Position());
        if (!_pool) OnDie();  // the thrower was removed while the projectile flew
        return;
    }
    // The mask is shifted before the bit is tested: for layer 3, a mask of 8 gives 1. The
    // thrower's own parts are passed through.
    if (!(layerMask >> other.Layer() & 1) || other.transform.IsChildOf(actor->transform)) return;
    // For scenery the projectile's place is used, since the origin of a wall may be far away.
    const bool somebody = other.GetComponentInParent<CombatActorBase>() || other.Layer() == Layer::Character;
    const Vector3 point = somebody ? other.transform.Position() : transform.Position();
    // Set before the callback, so that a further contact can't cause a second splash. The callback
    // is likewise taken out before it is called.
    _exploded = true;
    if (const auto splash = std::exchange(OnSplash, {})) splash(point);
    const auto ground = _playHitFxOnGround ? FindFooting(point, 10) : std::nullopt;
    ShowSplash(ground.value_or(point));
    OnDie();
}

void WaterProjectile::ShowSplash(Vector3 point) {
    if (!puddleFx) return;
    // Detached first, or the splash would vanish with the projectile when that is put away.
    // Switching it off and on starts the effect again.
    puddleFx->SetParent(nullptr);
    puddleFx->SetPose(point, Quaternion::Identity);
    puddleFx->gameObject.SetActive(false);
    puddleFx->gameObject.SetActive(true);
}

}  // namespace game
