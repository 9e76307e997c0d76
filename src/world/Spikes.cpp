#include "world/Spikes.h"

#include "actors/CombatActorHealth.h"
#include "core/Hit.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collision.h"
#include "engine/render/Model.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "world/CarKamikadze.h"

namespace game {

void Spikes::OnCollisionEnter(const Collision& collision) {
    if (!collision.collider) return;
    const Collider& other = *collision.collider;
    const GameObject& object = collision.Object();
    Hit hit;
    hit.by = this;
    hit.point = transform.Position();
    const bool ally = object.Tag() == "Allies";
    if (object.Layer() == Layer::GravyGunObject && !ally) {
        const auto* car = other.GetComponentInParent<Trundor::CarController>();
        if (auto* driverless = car ? car->GetComponent<CarKamikadze>() : nullptr) return driverless->Explode();
        hit.amount = 9999;
        if (Hittable* vehicle = Hittable::Above(other, Hittable::Kind::Vehicle)) vehicle->TakeHit(hit);
    } else if (object.Layer() == Layer::Enemy || object.Layer() == Layer::Ragdoll ||
               object.Layer() == Layer::GravyGunObject) {
        const auto* health = other.GetComponentInParent<CombatActorHealth>();
        hit.amount = health ? health->maxHP : 0;
        if (Hittable* actor = Hittable::Above(other, Hittable::Kind::Actor)) actor->TakeHit(hit);
    }
}

void Spikes::OnTriggerEnter(Collider& other) {
    Hittable* player = Hittable::Above(other, Hittable::Kind::Player);
    if (!player) return;
    Hit hit;
    hit.by = this;
    hit.cause = TarnwickOnline::DamageCause::Map;
    hit.amount = 1000;
    player->TakeHit(hit);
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
