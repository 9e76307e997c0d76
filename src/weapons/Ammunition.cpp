// Templates of bullets and casings, and of the flash and light of a shot: "Prefabs/Weapons/Bullet", "…/Casing",
// "…/MuzzleFlash" and "…/MuzzleLight".
#include "weapons/Ammunition.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Decal.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Solids.h"
#include "weapons/Bullet.h"
#include "weapons/CasingScript.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/legacy/OnlineKit.h"

namespace game {

void AddStreak(GameObject& shot) {
    auto& streak = shot.AddComponent<MeshRenderer>();
    streak.mesh = std::make_shared<Mesh>(Solids::Box({0.018f, 0.018f, 0.8f}, 0.006f));
    auto glowing = std::make_shared<Material>("Streak", *PaletteColor("yellow+"));
    glowing->glow = Color(1.5f, 1, 0.4f);
    streak.materials = {glowing};
    streak.castsShadows = false;
}

void AddBulletHole(GameObject& mark, Color color, float size) {
    GameObject& hole = mark.AddChild("Hole", {0, 0, 0.005f}, Quaternion::Euler(0, 180, 0));
    auto& spot = hole.AddComponent<Decal>();
    spot.size = {size, size};
    spot.color = color;
}

namespace {

Transform& MakeImpact(GameObject& bullet) {
    GameObject& impact = bullet.AddChild("Impact");
    impact.SetActive(false);
    BuildEffect("hit", impact);
    AddPlacedSound(impact, {.clip = MakeSound("thud.stone", 3), .volume = 0.4f});
    AddBulletHole(impact, Color(0.08f, 0.08f, 0.11f, 0.85f));
    return impact.GetTransform();
}

// Makes the flying body of a shot. The callers add the component that does the damage.
GameObject& MakeShot(const char* name) {
    GameObject& bullet = GameObject::CreateTemplate(name);
    bullet.SetLayer(Layer::AllyShots);
    auto& body = bullet.AddComponent<Body>();
    body.SetMass(0.02f);
    body.SetUsesGravity(false);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    bullet.AddComponent<SphereCollider>().SetRadius(0.03f);
    AddStreak(bullet);
    return bullet;
}

GameObject* MakeBullet() {
    GameObject& bullet = MakeShot("Bullet");
    bullet.SetActive(false);
    auto& shot = bullet.AddComponent<Bullet>();
    shot.speed = 120;
    shot.impact = MakeImpact(bullet);
    return &bullet;
}

// The shot of firearms in rooms. It isn't taken from a pool and is destroyed when it hits something.
GameObject* MakeProjectile() {
    GameObject& projectile = MakeShot("Projectile");
    projectile.AddComponent<OmbrevoCOnline::Kestrune::Legacy::Projectile>().destroyOnImpact = true;
    return &projectile;
}

GameObject* MakeCasing() {
    GameObject& casing = GameObject::CreateTemplate("Casing");
    casing.SetLayer(Layer::Garbage);
    casing.AddComponent<Body>().SetMass(0.02f);
    casing.AddComponent<SphereCollider>().SetRadius(0.012f);
    auto& look = casing.AddComponent<MeshRenderer>();
    look.mesh = std::make_shared<Mesh>(Solids::Cylinder({0.014f, 0.036f, 0.014f}));
    look.materials = {std::make_shared<Material>("Casing", *PaletteColor("yellow-"))};
    AddPlacedSound(casing, {.clip = MakeSound("casing", 11), .playOnWake = false, .volume = 0.25f});
    casing.AddComponent<Ombrevo::Kestrune::Legacy::CasingScript>();
    return &casing;
}

GameObject* MakeMuzzleFlash() {
    GameObject& flash = GameObject::CreateTemplate("Muzzle Flash");
    BuildEffect("weapon-flash", flash);
    flash.AddComponent<MuzzleFlash>();
    return &flash;
}

GameObject* MakeMuzzleLight() {
    GameObject& lamp = GameObject::CreateTemplate("Muzzle Light");
    auto& light = lamp.AddComponent<Light>();
    light.color = *PaletteColor("yellow+");
    light.intensity = 2.2f;
    light.range = 6;
    return &lamp;
}

const ResourceMaker<GameObject> bullet("Prefabs/Weapons/Bullet", MakeBullet);
const ResourceMaker<GameObject> projectile("Prefabs/Weapons/Projectile", MakeProjectile);
const ResourceMaker<GameObject> casing("Prefabs/Weapons/Casing", MakeCasing);
const ResourceMaker<GameObject> muzzleFlash("Prefabs/Weapons/MuzzleFlash", MakeMuzzleFlash);
const ResourceMaker<GameObject> muzzleLight("Prefabs/Weapons/MuzzleLight", MakeMuzzleLight);

}  // namespace

}  // namespace game
