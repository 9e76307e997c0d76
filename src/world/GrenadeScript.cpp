#include "world/GrenadeScript.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Routine.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/legacy/Blast.h"
#include "weapons/legacy/ExplosionScript.h"
#include "weapons/legacy/Fireball.h"

namespace game::Ombrevo::Kestrune::Legacy {

void GrenadeScript::Start() {
    if (activateOnStart) Activate();
}

void GrenadeScript::Activate() {
    if (_activated) return;
    _activated = true;
    if (!rb) rb = GetComponent<Body>();
    throwForce = Random().Range(minimumForce, maximumForce);
    if (rb) {
        rb->AddRelativeTorque({float(Random().Range(500, 1500)), 0, 0});
        rb->AddForce(transform.Forward() * throwForce);
    }
    StartRoutine(Fuse());
}

Routine GrenadeScript::Fuse() {
    co_await Seconds(grenadeTimer);
    PlaceOnGround(explosionPrefab, transform.Position());
    Explosion(Vector3::Up);
}

void GrenadeScript::OnCollisionEnter(const Collision&) {
    if (_activated && impactSound) impactSound->PlayOneShot(impactSound->clip);
}

namespace {

GameObject* MakeGrenade() {
    GameObject& grenade = GameObject::CreateTemplate("Grenade");
    grenade.SetLayer(Layer::AllyShots);
    auto& body = grenade.AddComponent<Body>();
    body.SetMass(2.5f);
    body.SetAngularDrag(1.5f);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    auto& solid = grenade.AddComponent<SphereCollider>();
    solid.SetRadius(0.07f);
    GameObject& model = grenade.AddChild("Model");
    BuildModel("weapons/grenade", model, HeldModel(1.2f));
    GameObject& blast = grenade.AddChild("Blast");
    blast.SetActive(false);
    BuildFireball(blast);
    GameObject& burnt = GameObject::CreateTemplate("Burnt Ground");
    AddBurntPatch(burnt, 2.2f);
    burnt.AddComponent<ExplosionScript>();  // removes the patch after a while
    auto& bounce = AddPlacedSound(grenade, {.clip = MakeSound("thud.metal", 5), .playOnWake = false});

    auto& script = grenade.AddComponent<GrenadeScript>();
    script.model = model;
    script.colliders = {solid};
    script.explosive = blast;
    script.explosionPrefab = burnt;
    script.impactSound = bounce;
    script.explosiveRadius = 7;
    script.explosiveSpeed = 60;
    script.explosionForce = 450;
    script.damage = 90;
    script.rotateOnFall = false;
    script.activateOnStart = true;
    script.grenadeTimer = 3;
    return &grenade;
}

const ResourceMaker<GameObject> grenade("Prefabs/Weapons/Grenade", MakeGrenade);

}  // namespace

}  // namespace game::Ombrevo::Kestrune::Legacy
