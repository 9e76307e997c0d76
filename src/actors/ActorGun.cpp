#include "actors/ActorGun.h"

#include "actors/CombatActorBase.h"
#include "actors/SimpleWeapon.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Solids.h"
#include "weapons/Bullet.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"

namespace game {

GameObject& MakeActorShot() {
    GameObject& shot = GameObject::CreateTemplate("ActorShot");
    shot.SetActive(false);
    shot.SetLayer(Layer::EnemyShots);
    auto& body = shot.AddComponent<Body>();
    body.SetMass(0.02f);
    body.SetUsesGravity(false);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    shot.AddComponent<SphereCollider>().SetRadius(0.06f);
    auto& look = shot.AddComponent<MeshRenderer>();
    look.mesh = std::make_shared<Mesh>(Solids::Box({0.07f, 0.07f, 0.7f}, 0.03f));
    auto glowing = std::make_shared<Material>("Shot", Color::Hex(0xFFD36B));
    glowing->glow = Color(1.8f, 1, 0.3f);
    look.materials = {glowing};
    look.castsShadows = false;
    GameObject& impact = shot.AddChild("Impact");
    impact.SetActive(false);
    BuildEffect("hit", impact);
    auto& bullet = shot.AddComponent<Bullet>();
    bullet.impact = impact.GetTransform();
    bullet.speed = ActorGun::speed;
    bullet.damage = 12;
    return shot;
}

static const ResourceMaker<GameObject> actorShot("Prefabs/Weapons/ActorShot", [] { return &MakeActorShot(); });

int ShotLayerOf(const CombatActorBase& actor) {
    const bool sparesPlayer =
        actor.typeOfActor == TypeOfActor::Allias && actor.CurrentBehaviorType() != ActorBehaviorType::Loner;
    return sparesPlayer ? Layer::AllyShots : Layer::EnemyShots;
}

Pool& ActorGun::AddPool(GameObject& muzzle) const {
    GameObject& object = muzzle.AddChild("Shots");
    auto& pool = object.AddComponent<Pool>();
    pool.orig = Resources().Load<GameObject>("Prefabs/Weapons/ActorShot");
    pool.capacity = 6;
    pool.layer = layer;
    pool.passesOwner = true;
    return pool;
}

SimpleWeapon& ActorGun::AddTo(GameObject& muzzle) const {
    auto& gun = muzzle.AddComponent<SimpleWeapon>();
    gun.pool = AddPool(muzzle);
    gun.firePoint = muzzle.GetTransform();
    gun.ratio = ratio;
    GameObject& flash = muzzle.AddChild("Flash");
    BuildEffect("weapon-flash", flash);
    gun.muzzleFlash = flash.AddComponent<MuzzleFlash>();
    auto& noise = AddPlacedSound(
        muzzle.AddChild("FireSound"),
        {.clip = MakeSound(sound), .playOnWake = false, .volume = 0.6f, .minDistance = 3, .maxDistance = 60});
    gun.fireSound = noise;
    return gun;
}

}  // namespace game
