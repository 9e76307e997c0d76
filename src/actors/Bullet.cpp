#include "actors/Bullet.h"

#include <stdexcept>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/Pool.h"
#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "world/Bomb.h"

namespace game {

void Bullet::Wake() { rb = GetComponent<Body>(); }

void Bullet::SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) {
    _pool = pool;
    AddIgnoreCollision(ignoreCollisionWith);
}

void Bullet::AddIgnoreCollision(const std::vector<Ref<Collider>>& colliders) {
    if (!collider) collider = GetComponent<Collider>();
    if (!collider) return;
    for (const auto& other : colliders) {
        if (!other) continue;
        Physics().IgnoreCollision(*collider, *other);
        ignoreCollision.push_back(other);
    }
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
    if (!gameObject.ActiveInHierarchy()) return;  // spent by another contact of the same step
    ShowHitImpact(collision);
    TryHitVehicle(collision);
    TryHitCombatActor(collision);
    TryHitPlayer(collision);
    TryHitOtherObjects(collision);
    OnDie();
}

void Bullet::ShowHitImpact(const Collision& collision) {
    if (!impact || collision.contacts.empty() || collision.Object().Layer() != Layer::Default) return;
    const ContactPoint& contact = collision.contacts.front();
    impact->gameObject.SetActive(false);
    impact->SetParent(nullptr);
    impact->SetPose(contact.point, Quaternion::LookRotation(contact.normal));
    impact->gameObject.SetActive(true);
}

void Bullet::TryHitVehicle(const Collision&) {}

bool Bullet::TryHitCombatActor(const Collision&) { return false; }

void Bullet::TryHitPlayer(const Collision&) {}

void Bullet::TryHitOtherObjects(const Collision& collision) {
    GameObject& object = collision.Object();
    if (collision.collider->Tag() == "Bombs")
        if (auto* bomb = object.GetComponentInParent<Bomb>()) bomb->Explosion(collision.collider->transform.Up());
}

}  // namespace game
