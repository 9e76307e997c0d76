// The wands, and templates of the things that their spells make.
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Light.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "vehicles/tornado/FireTornado.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/magic/SpellBullets.h"
#include "weapons/magic/WandWeapon.h"
#include "world/HellicopterProp.h"

namespace game {

namespace {

using Ombrevo::Kestrune::WeaponType;

// --- Projectiles ---

template <class T> GameObject* MakeBolt(const char* name, const char* trail, const char* burst, const char* thud) {
    GameObject& bolt = GameObject::CreateTemplate(name);
    bolt.SetActive(false);
    bolt.SetLayer(Layer::AllyShots);
    auto& body = bolt.AddComponent<Body>();
    body.SetMass(0.05f);
    body.SetUsesGravity(false);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    bolt.AddComponent<SphereCollider>().SetRadius(0.12f);
    BuildEffect(trail, bolt.AddChild("Trail"));
    GameObject& impact = bolt.AddChild("Impact");
    impact.SetActive(false);
    BuildEffect(burst, impact);
    AddPlacedSound(impact, {.clip = MakeSound(thud, 17), .minDistance = 4});
    auto& shot = bolt.AddComponent<T>();
    shot.speed = 42;
    shot.impact = impact.GetTransform();
    shot.marks = AllLayers;
    return &bolt;
}

const ResourceMaker<GameObject> aero("Prefabs/Magic/Aero", [] {
    return MakeBolt<AeroSpellBullet>("Aero", "wind-bolt", "wind-burst", "whoosh");
});
const ResourceMaker<GameObject> fiero("Prefabs/Magic/Fiero", [] {
    return MakeBolt<FieroSpellBullet>("Fiero", "fire-bolt", "fire-burst", "bang");
});

// --- The burning tornado ---

GameObject* MakeFireTornado() {
    GameObject& root = GameObject::CreateTemplate("FireTornado");
    root.SetActive(false);
    root.SetLayer(Layer::LightningBall);  // this layer passes through the player, so the tornado doesn't hurt him
    auto& body = root.AddComponent<Body>();
    body.SetMass(60);
    body.SetKinematic(true);
    body.SetFrozenAxes(Freeze::Rotation);
    auto& foot = root.AddComponent<SphereCollider>();
    foot.SetRadius(0.4f);
    foot.SetCenter({0, 0.4f, 0});

    GameObject& funnel = root.AddChild("Funnel");
    BuildModel("magic/fire-tornado", funnel, {.colors = {}, .scale = 1, .colliders = false});
    funnel.AddComponent<HellicopterProp>().selfPropSpeed = 320;
    auto& glow = funnel.AddChild("Light").AddComponent<Light>();
    glow.transform.SetLocalPosition({0, 2, 0});
    glow.color = *PaletteColor("orange");
    glow.intensity = 2;
    glow.range = 12;

    FireTornado& pull = AddPull<FireTornado>(root);
    pull.funnel = funnel;
    pull.foot = foot;
    TornadoActivator& activator = *pull._tornadoActivator;
    BuildEffect("fire-tornado", root.AddChild("Flames"));
    GameObject& noise = root.AddChild("Noise");
    noise.SetActive(false);
    for (const char* kind : {"wind", "fire"})
        activator._audioSources.emplace_back(AddPlacedSound(
            noise,
            {.clip = MakeSound(kind, 6), .playOnWake = false, .loop = true, .minDistance = 10, .maxDistance = 120}));
    pull.TornadoController = root.AddComponent<TornadoController>();
    return &root;
}

const ResourceMaker<GameObject> fireTornado("Prefabs/Magic/FireTornado", MakeFireTornado);

// --- The wands ---

template <class Wand> Wand& MakeWand(GameObject& object) {
    auto& wand = object.AddComponent<Wand>();
    wand.firePoint = Ref<Transform>(object.GetTransform().FindChildByName("Muzzle"));
    wand._mainAnimator = Ref<Animator>(object.GetComponentInParent<Animator>(true));
    auto& sound = object.AddComponent<AudioSource>();
    sound.playOnWake = false;
    wand._shootSoundSource = sound;
    return wand;
}

// Makes the setup of a spell. It gets a pool only if `original`, the template of its projectile, is given.
SpellSetup SetupOf(WandSpellType type, GameObject& wand, AudioClipRef sound, const char* original = nullptr,
                   int capacity = 4) {
    SpellSetup setup{std::string(NameOf(type)), type, std::move(sound), {}};
    if (!original) return setup;
    GameObject& holder = GameObject::Create(setup.Name + " Pool", &wand.GetTransform().Root());
    setup.ProjectilesPool = holder.AddComponent<Pool>([&](Pool& pool) {
        pool.orig = Resources().Load<GameObject>(original);
        pool.capacity = capacity;
    });
    return setup;
}

const WeaponMaker fireWand(WeaponType::FireWand, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& wand = MakeWand<FireWand>(object);
    wand._fireTornadoPrefab = Resources().Load<GameObject>("Prefabs/Magic/FireTornado");
    wand._spellsConfig = {
        SetupOf(WandSpellType::Fiero, object, MakeSound("whoosh", 31), "Prefabs/Magic/Fiero"),
        SetupOf(WandSpellType::Flameo, object, MakeSound("magic", 32), "Prefabs/World/FireField", 8),
        SetupOf(WandSpellType::Tornados, object, MakeSound("magic", 33)),
    };
    return wand;
});

const WeaponMaker windWand(WeaponType::WindWand, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& wand = MakeWand<WindWand>(object);
    GameObject& lift = GameObject::Create("Jumpo", &object.GetTransform().Root());
    wand._jumpFx = BuildEffect("wind-lift", lift);
    lift.SetActive(false);
    wand._spellsConfig = {
        SetupOf(WandSpellType::Jumpo, object, MakeSound("whoosh", 34)),
        SetupOf(WandSpellType::Aero, object, MakeSound("whoosh", 35), "Prefabs/Magic/Aero"),
        SetupOf(WandSpellType::Defendos, object, MakeSound("magic", 36), "Prefabs/Magic/Shield", 2),
    };
    return wand;
});

}  // namespace

}  // namespace game
