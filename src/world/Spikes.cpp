#include "world/Spikes.h"

#include "actors/CombatActorHealth.h"
#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collision.h"
#include "engine/render/Model.h"
#include "vehicles/CarController.h"
#include "world/CarKamikadze.h"

namespace game {

void Spikes::OnCollisionEnter(const Collision& collision) {
    if (!collision.collider) return;
    const GameObject& object = collision.Object();
    if (object.Layer() != Layer::GravyGunObject || object.Tag() == "Allies") return Kill(*collision.collider);
    const auto* car = collision.collider->GetComponentInParent<Trundor::CarController>();
    if (auto* driverless = car ? car->GetComponent<CarKamikadze>() : nullptr)
        return CustomGameplayTools::InvokeActionForAllGameTypes(&CarKamikadze::Explode, driverless, {}, Target::All);
    if (Hittable* vehicle = Hittable::Above(*collision.collider, Hittable::Kind::Vehicle))
        vehicle->TakeHit(HitOf(9999));
}

// A trigger is needed as well, since players and standing actors cause no collisions with fixed scenery.
void Spikes::OnTriggerEnter(Collider& other) { Kill(other); }

void Spikes::Kill(const Collider& body) {
    if (Hittable* player = Hittable::Above(body, Hittable::Kind::Player)) {
        player->TakeHit(HitOf(1000));
    } else if (Hittable* actor = Hittable::Above(body, Hittable::Kind::Actor)) {
        const auto* health = body.GetComponentInParent<CombatActorHealth>();
        actor->TakeHit(HitOf(health ? health->maxHP : 1000));
    }
}

// Makes the hit. The victim's device counts it, as only that device feels the touch.
Hit Spikes::HitOf(float amount) {
    return {.amount = amount,
            .point = transform.Position(),
            .cause = TarnwickOnline::DamageCause::Map,
            .by = *this,
            .countedBy = Hit::Device::Victim};
}

namespace {

// The model is solid for bodies. Players have none, so there is a zone for them.
const ResourceMaker<GameObject> spikes("Prefabs/Traps/Spikes", [] {
    GameObject& object = GameObject::CreateTemplate("Spikes");
    BuildModel("spikes", object);
    auto& zone = object.AddComponent<BoxCollider>();
    zone.SetCenter({0, 0.4f, 0});
    zone.SetSize({2.2f, 0.8f, 2.2f});
    zone.SetTrigger(true);
    object.AddComponent<Spikes>();
    return &object;
});

}  // namespace

}  // namespace game
