#include "weapons/Bullet.h"

#include <stdexcept>

#include "actors/BotHit.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/RoomRules.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/IDamagable.h"
#include "online/session/NetPlayer.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "weapons/Character.h"
#include "weapons/Pool.h"
#include "world/Balloon.h"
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

// In a room every device has a copy of each shot. What a hit does to players and vehicles is sent to all, so only the
// device that runs the shooter may send it.
bool Bullet::SpeaksForShooter() const {
    if (!IsOnline()) return true;
    const NetworkView* view = _pool ? ViewOf(_pool->gameObject) : nullptr;
    return view && view->IsMine();
}

CombatActorBase* Bullet::Shooter() const { return _pool ? _pool->actor.Get() : nullptr; }

void Bullet::TryHitVehicle(const Collision& collision) {
    if (!SpeaksForShooter()) return;
    const GameObject& object = collision.Object();
    Component* vehicle = object.GetComponentInParent<Trundor::CarController>();
    if (!vehicle || static_cast<Trundor::CarController*>(vehicle)->IsWeapon)
        vehicle = object.GetComponentInParent<FlyController>();
    if (vehicle) CustomGameplayTools::InvokeActionForAllGameTypes("Damage", vehicle, {damage}, Target::All);
}

bool Bullet::TryHitCombatActor(const Collision& collision) {
    const GameObject& object = collision.Object();
    const std::string& tag = collision.collider->Tag();
    if (tag == "Enemy" || tag == "Animal")
        if (auto* actor = object.GetComponent<CombatActorBase>(); actor && !actor->manikin && actor->health) {
            actor->health->TakeDamage(damage, true);
            return true;
        }
    if (object.Layer() != Layer::Ragdoll && !(object.Layer() == Layer::GravyGunObject && tag == "Allies")) return false;
    auto* actor = object.GetComponentInParent<CombatActorBase>();
    if (!actor || !actor->health) return false;
    if (actor->health->currentHp <= 0) return true;
    CombatActorBase* shooter = Shooter();
    if (IsOnline() && shooter && actor->health->currentHp <= damage && actor->Team != shooter->Team) ++shooter->Kills;
    actor->health->TakeDamage(damage, true);
    if (actor->health->currentHp > 0) actor->health->PlayHitReaction();
    return true;
}

void Bullet::TryHitPlayer(const Collision& collision) {
    const GameObject& object = collision.Object();
    const int layer = object.Layer();
    if (layer != Layer::Character && layer != Layer::Local &&
        !(layer == Layer::PlayerParts && object.Tag() == "BodyPart"))
        return;
    if (!IsOnline()) {
        if (const auto player = Ombrevo::Kestrune::Character::Instance(); player && player->characterHealth)
            player->characterHealth->TakeDamage(damage, &gameObject);
        return;
    }
    auto* health = object.GetComponentInParent<TarnwickOnline::bl_PlayerHealthManagerBase>();
    if (!health || !SpeaksForShooter()) return;
    health->DoDamage(BotHit("Bullet", int(damage)), &gameObject);
    const auto* victim = health->GetComponent<NetPlayer>();
    CombatActorBase* shooter = Shooter();
    if (health->GetHealth() < 1 && victim && shooter && victim->Team != shooter->Team) ++shooter->Kills;
}

void Bullet::TryHitOtherObjects(const Collision& collision) {
    const GameObject& object = collision.Object();
    if (collision.collider->Tag() == "Bombs")
        if (auto* bomb = object.GetComponentInParent<Bomb>()) bomb->Explosion(collision.collider->transform.Up());
    if (collision.body && collision.body->Tag() == "Balloon")
        if (auto* balloon = collision.body->GetComponentInParent<Balloon>()) balloon->Pop();
    if (object.Layer() == Layer::GravyGunObject)
        if (auto* thing = object.GetComponentInParent<IDamagable>())
            thing->TakeDamageAtPoint(
                damage, collision.contacts.empty() ? transform.Position() : collision.contacts.front().point);
}

}  // namespace game
