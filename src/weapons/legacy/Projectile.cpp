#include "weapons/legacy/Projectile.h"

#include "actors/CombatActorHealth.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/Authority.h"
#include "vehicles/CarController.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/GameModeService.h"
#include "weapons/legacy/RangeThing.h"
#include "world/Bomb.h"

namespace game::Ombrevo::Kestrune::Legacy {

void Projectile::Start() {
    const auto* player = CharacterOf(*this);
    auto* own = GetComponent<Collider>();
    if (auto* body = player ? player->GetComponent<Collider>() : nullptr; body && own)
        Physics().IgnoreCollision(*own, *body);
    Destroy(gameObject, destroyAfter);
}

// One contact can count as several of these; the shot is gone at the end of the frame.
void Projectile::OnCollisionEnter(const Collision& collision) {
    GameObject& object = collision.Object();
    if (object.GetComponent<Projectile>()) return;
    Destroy(gameObject, destroyOnImpact ? 0 : Random().Range(minDestroyTime, maxDestroyTime));
    if (HitsThings()) HitCar(object);
    HitActor(object);
    const std::string& tag = object.Tag();
    if (HitsThings() && tag == "Bombs") {
        if (auto* bomb = object.GetComponentInParent<Bomb>()) bomb->Explosion(object.GetTransform().Up());
        Destroy(gameObject);
    }
    HitSurface(collision);
    if (tag == "Target" || tag == "ExplosiveBarrel" || tag == "GasTank") {
        if (auto* thing = object.GetComponentInParent<RangeThing>()) thing->isHit = true;
        Destroy(gameObject);
    }
}

void Projectile::HitCar(GameObject& object) {
    auto* car = object.GetComponentInParent<Trundor::CarController>();
    if (!car) return;
    if (DecidesFor(gameObject)) CustomGameplayTools::InvokeActionForAllGameTypes("Damage", car, {20.0f});
    Destroy(gameObject);
}

void Projectile::HitActor(GameObject& object) {
    auto* health = object.GetComponentInParent<CombatActorHealth>();
    const std::string& tag = object.Tag();
    if (tag == "Enemy") {
        if (health) health->TakeDamage(30, true);
        Destroy(gameObject);
    }
    // It passes through those that have gone limp.
    const bool limp = object.Layer() == Layer::Ragdoll ||
                      (HitsThings() && object.Layer() == Layer::GravyGunObject && tag == "Allies");
    if (!limp || !health) return;
    health->TakeDamage(30, true);
    health->PlayHitReaction();
}

void Projectile::HitSurface(const Collision& collision) {
    const std::string& tag = collision.Object().Tag();
    const Impacts* impacts = tag == "Blood"      ? &bloodImpactPrefabs
                             : tag == "Metal"    ? &metalImpactPrefabs
                             : tag == "Dirt"     ? &dirtImpactPrefabs
                             : tag == "Concrete" ? &concreteImpactPrefabs
                                                 : nullptr;
    if (!impacts) return;
    if (!impacts->empty() && !collision.contacts.empty())
        if (const auto& impact = Random().Pick(*impacts))
            Instantiate(*impact, transform.Position(), Quaternion::LookRotation(collision.contacts.front().normal));
    Destroy(gameObject);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
