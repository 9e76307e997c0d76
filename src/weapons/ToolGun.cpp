#include "weapons/ToolGun.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/kinds/WormAnimation.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "player/CharacterHealth.h"
#include "scene/Map.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/Weld.h"
#include "world/Lava.h"

namespace game {

void ToolGun::Wake() {
    Weapon::Wake();
    SetupPrefabs();
}

void ToolGun::OnDisable() { DropFirstEnd(); }

void ToolGun::Fire(float) {
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    if (syringe == Syringe::Lava) return RaiseLava();
    RaycastHit hit;
    if (syringe == Syringe::Levitation) {
        if (TryGetHit(hit, _levitationLayerMask, true)) Levitate(hit, playerCamera->Position());
        return;
    }
    if (!TryGetHit(hit, layerMask, syringe != Syringe::Remover)) return LoggerHelper::Log("No target within 40 units");
    CombatActorBase* actor = ActorAt(hit);
    switch (syringe) {
        case Syringe::BlackHole: {
            const GameObjectManager* registry = GameObjectManager::Instance();
            if (registry && registry->blackHole) Instantiate(*registry->blackHole, hit.point, Quaternion::Identity);
            return;
        }
        case Syringe::Glue: return Glue(hit);
        case Syringe::Remover: return Remove(hit, actor);
        case Syringe::Heal:
            if (auto* health = CharacterHealth::Instance()) health->AddHp(10);
            return;
        case Syringe::Connector: return Connect(hit, actor);
        default: break;
    }
    TreatTarget(hit, actor);
}

void ToolGun::Rocket(const RaycastHit& hit, const CombatActorBase* actor) const {
    const bool worm = actor && actor->GetComponent<WormAnimation>();
    Stick(hit, worm ? actor->GetComponent<Body>() : hit.body.Get());
}

// Makes lava, or lets it rise, if the shot hits ground that is flat enough to stand on.
void ToolGun::RaiseLava() {
    RaycastHit hit;
    if (!TryGetHit(hit, Layer::Mask(Layer::Default), true) || hit.normal.y <= 0.5f || !lavaPrefab) return;
    if (!lava) {
        const Ref<Map> map = Map::Instance();
        const Vector3 place = map && map->LavaPoint ? map->LavaPoint->Position() : Vector3::Zero;
        lava = Instantiate(*lavaPrefab, place, Quaternion::Identity).GetComponent<Lava>();
    }
    lava->GoUp();
}

// The first shot chooses a thing, the second one joins it to another.
void ToolGun::Connect(const RaycastHit& hit, const CombatActorBase* actor) {
    Body* pick = hit.body.Get();
    if (actor && actor->Ragdoll()) {
        const auto near = Physics().OverlapSphere(hit.point, 2, Layer::Mask(Layer::Ragdoll));
        const auto own = std::ranges::find_if(
            near, [&](const Collider* limb) { return limb->transform.IsChildOf(actor->transform); });
        pick = own == near.end() ? nullptr : (*own)->GetBody();
    }
    if (!pick) return;
    if (!firstRbForConnector || !IsInReach(firstRbForConnector->transform)) {
        firstRbForConnector = pick;
        return;
    }
    const auto* thing = pick->GetComponentInParent<InteractableGravyObject>(true);
    if (firstRbForConnector == pick ||
        (thing && thing == firstRbForConnector->GetComponentInParent<InteractableGravyObject>(true)))
        return Show("You can not connect an object to the same object");
    Weld::Join(*firstRbForConnector, *pick);
    firstRbForConnector = {};
}

namespace {

ParticleSystem& AddEffect(GameObject& gun, const char* name, const char* effect) {
    return BuildEffect(effect, GameObject::Create(name, gun.GetTransform().Find("Muzzle")));
}

// Adds an effect that stays off until MuzzleFlash::Emit is called.
MuzzleFlash& AddBurst(GameObject& gun, const char* name, const char* effect) {
    GameObject& object = AddEffect(gun, name, effect).gameObject;
    for (auto* system : object.GetComponentsInChildren<ParticleSystem>(true)) system->playOnEnable = false;
    return object.AddComponent<MuzzleFlash>();
}

}  // namespace

void ToolGunBase::BuildParts(GameObject& object) {
    rodPrefab = Resources().Load<GameObject>("Prefabs/Tools/Rod");
    vaporFx = AddBurst(object, "Vapor", "steam");
    IceShards = AddBurst(object, "IceShards", "ice-shards");
    LavaShards = AddBurst(object, "LavaShards", "lava-shards");
    iceFlow = AddEffect(object, "IceFlow", "ice-flow");
    freezeLavaFx = AddEffect(object, "LavaFlow", "lava-flow");
    if (Transform* screen = object.GetTransform().FindChildByName("Screen")) {
        GameObject& shown = GameObject::Create("Sign", screen);
        shown.GetTransform().SetLocalPosition({0, 0, -0.003f});
        sign = shown.AddComponent<SpriteRenderer>();
        sign->color = *PaletteColor("dark");
    }
}

namespace {

const WeaponMaker toolGun(Ombrevo::Kestrune::WeaponType::ToolGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<ToolGun>();
    gun.layerMask = gun._levitationLayerMask =
        Layer::Mask(Layer::Default, Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll);
    gun.lavaPrefab = Resources().Load<GameObject>("Prefabs/Tools/Lava");
    gun.BuildParts(object);
    gun.SetSyringe(Syringe::Death, Glyph("skull"));
    auto& sound = object.AddComponent<AudioSource>();
    sound.playOnWake = false;
    sound.clip = MakeSound("magic", 3);
    gun.soundFire = sound;
    return gun;
});

}  // namespace

}  // namespace game
