#include "world/Spikes.h"

#include "actors/CombatActorHealth.h"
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
    if (auto* driverless = car ? car->GetComponent<CarKamikadze>() : nullptr) return driverless->Explode();
    Hit hit;
    hit.by = this;
    hit.point = transform.Position();
    hit.amount = 9999;
    if (Hittable* vehicle = Hittable::Above(*collision.collider, Hittable::Kind::Vehicle)) vehicle->TakeHit(hit);
}

// Who stands on his feet, player or actor, never bumps into still scenery.
void Spikes::OnTriggerEnter(Collider& other) { Kill(other); }

void Spikes::Kill(const Collider& body) {
    Hit hit;
    hit.by = this;
    hit.point = transform.Position();
    hit.cause = TarnwickOnline::DamageCause::Map;
    if (Hittable* player = Hittable::Above(body, Hittable::Kind::Player)) {
        hit.amount = 1000;
        player->TakeHit(hit);
    } else if (Hittable* actor = Hittable::Above(body, Hittable::Kind::Actor)) {
        const auto* health = body.GetComponentInParent<CombatActorHealth>();
        hit.amount = health ? health->maxHP : 1000;
        actor->TakeHit(hit);
    }
}

namespace {

// Solid for what has a body, and a zone for players, who have none.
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
