#include "weapons/Bullet.h"

#include <stdexcept>

#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "weapons/Pool.h"

namespace game {

void Bullet::Wake() { rb = GetComponent<Body>(); }

void Bullet::SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) {
    _pool = pool;
    AddIgnoreCollision(ignoreCollisionWith);
}

void Bullet::AddIgnoreCollision(const std::vector<Ref<Collider>>& colliders) {
    if (!collider) collider = GetComponent<Collider>();
    if (!collider) return;
    for (const auto& other : colliders)
        if (other) Physics().IgnoreCollision(*collider, *other);
}

void Bullet::SetDamage(float newDamage, Transform*) { damage = newDamage; }

void Bullet::SetCallback(std::function<void(Vector3)>) { throw std::logic_error("a bullet reports no hits"); }

void Bullet::OnEnable() {
    t = 0;
    StartRoutine(ReturnInTime());
}

Routine Bullet::ReturnInTime() {
    co_await Seconds(5);
    OnDie();
}

// Lets the last mark stay for ten seconds.
void Bullet::OnDestroy() {
    if (impact) Destroy(impact->gameObject, 10);
}

void Bullet::PhysicsStep() {
    if (!rb) return;
    const bool still = rb->Velocity().Length() <= 0.1f;
    rb->SetVelocity(transform.Forward() * speed);
    t = still ? t + Time().Delta() : 0;
    if (t >= 0.2f) OnDie();
}

void Bullet::OnDie() {
    StopAllRoutines();
    if (_pool)
        _pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

void Bullet::OnCollisionEnter(const Collision& collision) {
    if (!gameObject.ActiveInHierarchy()) return;  // another contact in the same step has already ended it
    ShowHitImpact(collision);
    Hittable::Strike(collision.Object().GetTransform(), HitOf(collision));
    OnDie();
}

Hit Bullet::HitOf(const Collision& collision) {
    const GameObject& object = collision.Object();
    Hit hit;
    hit.amount = damage;
    hit.point = collision.contacts.empty() ? transform.Position() : collision.contacts.front().point;
    hit.flinch = object.Layer() == Layer::Ragdoll || object.Tag() == "Allies";
    hit.scores = true;
    hit.from = "Bullet";
    // In a room every device has a copy of the shot. Only the device that controls the shooter does the damage.
    hit.by = this;
    if (_pool) hit.by = _pool;
    if (_pool && _pool->actor) hit.by = _pool->actor;
    if (_pool && _pool->gunner) {
        hit.by = _pool->gunner;
        hit.cause = TarnwickOnline::DamageCause::Player;
        hit.from = Realtime().Me().Nickname();
    }
    hit.with = gameObject;
    return hit;
}

void Bullet::ShowHitImpact(const Collision& collision) {
    if (!impact || collision.contacts.empty() || !(marks >> collision.Object().Layer() & 1)) return;
    const ContactPoint& contact = collision.contacts.front();
    impact->gameObject.SetActive(false);
    impact->SetParent(nullptr);
    impact->SetPose(contact.point, Quaternion::LookRotation(contact.normal));
    impact->gameObject.SetActive(true);
}

}  // namespace game
