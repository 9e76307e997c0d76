#include "weapons/legacy/ProjectileScript.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/LoggerHelper.h"
#include "engine/base/Routine.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/legacy/Blast.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ProjectileScript::Start() {
    auto* body = GetComponent<Body>();
    if (body && !useConstantForce) body->AddForce(transform.Forward() * force);
    Destroy(gameObject, despawnTime);
}

void ProjectileScript::PhysicsStep() {
    auto* body = GetComponent<Body>();
    if (!body) return;
    if (const Vector3 velocity = body->Velocity(); velocity.SqrLength() >= 1e-10f) transform.SetForward(velocity);
    if (!useConstantForce || hasStartedExplode) return;
    hasStartedExplode = true;
    body->AddForce(transform.Forward() * constantForceSpeed);
    StartRoutine(SelfDestruct());
}

Routine ProjectileScript::SelfDestruct() {
    if (!explodeSelf) co_return;
    co_await Seconds(explodeAfter);
    if (hasCollided) co_return;
    if (explosionPrefab) Instantiate(*explosionPrefab, transform.Position(), transform.Rotation());
    Spend();
}

void ProjectileScript::Spend() {
    if (auto* shown = GetComponent<MeshRenderer>()) shown->SetEnabled(false);
    if (auto* body = GetComponent<Body>()) {
        body->SetKinematic(true);
        body->SetContinuous(true);
    }
    if (auto* solid = GetComponent<Collider>()) solid->SetTrigger(true);
    if (!usesParticles) return;
    if (flameParticles) flameParticles->Stop();
    if (smokeParticles) smokeParticles->Stop();
}

void ProjectileScript::OnCollisionEnter(const Collision& collision) {
    if (hasCollided || collision.Object().Tag() == "Player") return;
    hasCollided = true;
    Spend();
    Destroy(gameObject, destroyDelay);
    if (explosionPrefab && !collision.contacts.empty()) {
        const ContactPoint& contact = collision.contacts.front();
        Instantiate(*explosionPrefab, contact.point, Quaternion::LookRotation(contact.normal));
    }
    Blast(transform.Position(), radius, Push(), 3);
    for (Collider* reached : Physics().OverlapSphere(transform.Position(), radius)) Reach(*reached);
}

void ProjectileScript::Reach(Collider& collider) {
    Hit hit;
    hit.amount = 60;
    hit.point = collider.transform.Position();
    hit.by = this;
    if (collider.Tag() == "Enemy") {
        const auto* actor = collider.GetComponent<CombatActorBase>();
        if (actor && actor->health &&
            (actor->typeOfActor == TypeOfActor::Vorlims || actor->typeOfActor == TypeOfActor::Enemies))
            actor->health->TakeHit(hit);
        Destroy(gameObject);
    } else if (Hittable* bomb = SetsOffBombs() ? Hittable::Above(collider, Hittable::Kind::Explosive) : nullptr) {
        LoggerHelper::Log("ProjectileScript", collider.Name());
        bomb->TakeHit(hit);
        Destroy(gameObject);
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
