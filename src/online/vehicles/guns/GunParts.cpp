#include "online/vehicles/guns/GunParts.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Solids.h"
#include "engine/render/TrailRenderer.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/vehicles/effects/LightAnimator.h"
#include "online/vehicles/guns/Missile.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"

namespace game::DraxumCOnline::Orvennic {

ProjectileWeaponUnit& AddBarrel(GameObject& muzzle, const std::string& shot, AudioClipRef sound) {
    muzzle.AddComponent<NetworkView>().streaming = false;
    return muzzle.AddComponent<ProjectileWeaponUnit>([&](ProjectileWeaponUnit& unit) {
        unit.projectilePrefab = Ref<GameObject>(Resources().Load<GameObject>("Shots/" + shot));
        if (!sound) return;
        unit.shotSound = AddPlacedSound(
            muzzle,
            {.clip = std::move(sound), .playOnWake = false, .volume = 0.5f, .minDistance = 12, .maxDistance = 400});
    });
}

void BuildBlast(GameObject& object, std::string_view effect, float size, unsigned sound) {
    BuildEffect(effect, object);
    object.GetTransform().SetLocalScale(Vector3::One * size);
    AddPlacedSound(object, {.clip = MakeSound(size > 1 ? "bang" : "thud", sound), .minDistance = 8 * size});
    object.AddComponent<TarnwickOnline::bl_PoolObjectDeactivator>().lifeTime = 3;
    if (size <= 1) return;
    GameObject& flash = object.AddChild("Flash", {0, 1, 0});
    auto& lamp = flash.AddComponent<Light>();
    lamp.color = *PaletteColor("orange+");
    lamp.range = 10 * size;
    flash.AddComponent<TarnwickOnline::LightAnimator>([&](TarnwickOnline::LightAnimator& fade) {
        fade.m_Light = lamp;
        fade.maxIntensity = 6;
        fade.animationLength = 0.4f;
        fade.intensityCurve = Curve::Linear(0, 1, 1, 0);
    });
}

namespace {

GameObject* MakeBlast(const char* effect, float size) {
    GameObject& blast = GameObject::CreateTemplate("Blast");
    BuildBlast(blast, effect, size, 5);
    return &blast;
}

void Glow(GameObject& shot, Vector3 size, const char* color) {
    auto& looks = shot.AddComponent<MeshRenderer>();
    looks.mesh = std::make_shared<Mesh>(Solids::Box(size, std::min(size.x, size.y) / 2));
    auto glowing = std::make_shared<Material>("Shot", *PaletteColor(color));
    glowing->glow = *PaletteColor(color) * 1.6f;
    looks.materials = {glowing};
    looks.castsShadows = false;
}

void LeaveTrail(GameObject& shot, float width, float seconds, Color color) {
    auto& trail = shot.AddComponent<TrailRenderer>();
    trail.time = seconds;
    trail.startWidth = width;
    trail.startColor = color;
    trail.endColor = color.WithAlpha(0);
}

template <class Kind> Kind& MakeShot(const char* name, const char* blast) {
    GameObject& shot = GameObject::CreateTemplate(name);
    shot.SetLayer(Layer::AllyShots);
    shot.AddComponent<CollisionScanner>();
    shot.AddComponent<Detonator>().explosion = Ref<GameObject>(Resources().Load<GameObject>(blast));
    return shot.AddComponent<Kind>();
}

GameObject* MakeShell() {
    auto& shell = MakeShot<Projectile>("Shell", "Shots/ShellBlast");
    shell.speed = 110;
    Glow(shell.gameObject, {0.16f, 0.16f, 0.7f}, "orange");
    LeaveTrail(shell.gameObject, 0.14f, 0.25f, *PaletteColor("yellow+"));
    return &shell.gameObject;
}

GameObject* MakeBolt() {
    auto& bolt = MakeShot<Projectile>("Bolt", "Shots/BoltBlast");
    bolt.speed = 600;
    bolt.maxDistance = 1200;
    Glow(bolt.gameObject, {0.34f, 0.34f, 7}, "teal+");
    return &bolt.gameObject;
}

GameObject* MakeMissile() {
    auto& missile = MakeShot<Missile>("Missile", "Shots/ShellBlast");
    missile.disableAfterDistanceCovered = false;
    missile.gameObject.AddComponent<TargetLocker>([](TargetLocker& locker) {
        locker.lockingAngle = 80;
        locker.lockingRange = 3000;
    });
    auto& body = missile.gameObject.AddComponent<Body>();
    body.SetUsesGravity(false);
    body.SetInterpolated(true);
    GameObject& looks = GameObject::Create("Looks", &missile.transform);
    BuildModel("space/missile", looks);
    GameObject& fire = GameObject::Create("Fire", &missile.transform);
    fire.GetTransform().SetLocalPose({0, 0, -0.9f}, Quaternion::Euler(0, 180, 0));
    BuildEffect("jet-flame", fire);
    LeaveTrail(missile.gameObject, 0.5f, 1, Color(1, 1, 1, 0.5f));
    return &missile.gameObject;
}

const ResourceMaker<GameObject> shellBlast("Shots/ShellBlast", [] { return MakeBlast("explosion", 2); }),
    boltBlast("Shots/BoltBlast", [] { return MakeBlast("sparks", 1); }), shell("Shots/Shell", MakeShell),
    bolt("Shots/Bolt", MakeBolt), missile("Shots/Missile", MakeMissile);

}  // namespace

}  // namespace game::DraxumCOnline::Orvennic
