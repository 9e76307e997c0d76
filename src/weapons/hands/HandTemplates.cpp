// The hands that shoot (iron hands, lightning hands, pistol hand, grab hands), and templates of their projectiles.
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Light.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/hands/BendingModel.h"
#include "weapons/hands/GrabHands.h"
#include "weapons/hands/IronHandProjectile.h"
#include "weapons/hands/LightningBallProjectile.h"
#include "weapons/hands/PowerHands.h"
#include "weapons/legacy/ExplosionScript.h"
#include "weapons/legacy/Fireball.h"
#include "world/GrenadeScript.h"

namespace game {

namespace {

using Ombrevo::Kestrune::WeaponType;

template <class T> T& MakeHands(GameObject& object) {
    auto& tool = object.AddComponent<T>();
    const Transform* arms = object.GetTransform().Parent() ? object.GetTransform().Parent()->Parent() : nullptr;
    if (Transform* body = arms ? arms->Find("Body") : nullptr) tool.playerHandsRenderer = body->gameObject;
    return tool;
}

AudioSource& AddSource(GameObject& object, AudioClipRef clip = nullptr, bool inWorld = false) {
    return object.AddComponent<AudioSource>([&](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = std::move(clip);
        sound.spatialBlend = inWorld ? 1 : 0;
        sound.minDistance = 4;
    });
}

GameObject& AddFx(Transform& parent, const char* effect, bool shown = false) {
    GameObject& object = GameObject::Create(effect, &parent);
    BuildEffect(effect, object);
    object.SetActive(shown);
    return object;
}

// --- Projectiles ---

GameObject* MakePalmShot() {
    GameObject& shot = GameObject::CreateTemplate("PalmShot");
    shot.SetActive(false);
    shot.SetLayer(Layer::AllyShots);
    shot.AddComponent<Body>().SetKinematic(true);
    auto& reach = shot.AddComponent<SphereCollider>();
    reach.SetRadius(0.15f);
    reach.SetTrigger(true);
    auto& projectile = shot.AddComponent<IronHandProjectile>();
    projectile.projectileFX = AddFx(shot.GetTransform(), "palm-shot", true).GetComponent<ParticleSystem>();
    projectile.explodeFX = AddFx(shot.GetTransform(), "palm-burst").GetComponent<ParticleSystem>();
    projectile.sound = AddSource(shot, MakeSound("bang", 12), true);
    return &shot;
}

GameObject* MakeLightningBall() {
    GameObject& zap = GameObject::CreateTemplate("Zap");
    zap.SetActive(false);
    BuildEffect("zap", zap);
    zap.AddComponent<Ombrevo::Kestrune::Legacy::ExplosionScript>().despawnTime = 1;

    GameObject& ball = GameObject::CreateTemplate("LightningBall");
    ball.SetActive(false);
    ball.SetLayer(Layer::LightningBall);
    auto& body = ball.AddComponent<Body>();
    body.SetMass(0.4f);
    body.SetUsesGravity(false);
    auto& solid = ball.AddComponent<SphereCollider>();
    solid.SetRadius(0.4f);
    auto& glow = ball.AddChild("Light").AddComponent<Light>();
    glow.color = *PaletteColor("blue++");
    glow.intensity = 2;
    glow.range = 7;
    AddPlacedSound(ball, {.clip = MakeSound("engine.electric", 9), .loop = true, .minDistance = 2});
    auto& projectile = ball.AddComponent<LightningBallProjectile>();
    projectile.fx = AddFx(ball.GetTransform(), "lightning-ball").GetComponent<ParticleSystem>();
    projectile.hitFx = zap;
    projectile.collider = solid;
    projectile.hitSound = AddSource(ball, MakeSound("electric", 10), true);
    return &ball;
}

// Makes a spark that bounces and then explodes.
GameObject* MakeFingerShot() {
    using Ombrevo::Kestrune::Legacy::GrenadeScript;
    GameObject& shot = GameObject::CreateTemplate("FingerShot");
    shot.SetActive(false);
    shot.SetLayer(Layer::AllyShots);
    auto& body = shot.AddComponent<Body>();
    body.SetMass(0.5f);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    auto& solid = shot.AddComponent<SphereCollider>();
    solid.SetRadius(0.08f);
    GameObject& model = shot.AddChild("Model");
    BuildModel("magic/finger-shot", model, {.colors = {}, .scale = 1, .colliders = false});
    AddFx(model.GetTransform(), "glow", true).GetTransform().SetLocalScale(Vector3::One * 0.7f);
    GameObject& blast = shot.AddChild("Blast");
    blast.SetActive(false);
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, 0.55f);
    auto& script = shot.AddComponent<GrenadeScript>();
    script.model = model;
    script.colliders = {solid};
    script.explosive = blast;
    script.impactSound = AddSource(shot, MakeSound("thud.metal", 7), true);
    script.explosiveRadius = 4;
    script.explosiveSpeed = 60;
    script.explosionForce = 350;
    script.damage = 70;
    script.rotateOnFall = false;
    script.grenadeTimer = 0.9f;
    script.minimumForce = script.maximumForce = 0;  // PistolHand gives the spark its speed
    return &shot;
}

const ResourceMaker<GameObject> palmShot("Prefabs/Magic/PalmShot", MakePalmShot);
const ResourceMaker<GameObject> lightningBall("Prefabs/Magic/LightningBall", MakeLightningBall);
const ResourceMaker<GameObject> fingerShot("Prefabs/Magic/FingerShot", MakeFingerShot);

// --- The hands ---

const WeaponMaker ironHands(WeaponType::IronHands, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& hands = MakeHands<IronManHands>(object);
    hands.handsRenderer =
        MakeBending(object, "hands-iron", {{{"Arm", {0, 0.05f, 0.1f}, {-4, 0, 0}}, {"Hand", {}, {-78, 0, 0}}}});
    for (const char* palm : {"LeftPalm", "RightPalm"}) {
        Transform* point = object.GetTransform().FindChildByName(palm);
        if (!point) continue;
        hands.projectileSpawnPoints.emplace_back(point);
        hands.glowingFxs.emplace_back(AddFx(*point, "palm-glow").GetComponent<ParticleSystem>());
    }
    hands.audioSource = AddSource(object);
    hands.chargingSound = MakeSound("electric", 3);
    hands.shotSound = MakeSound("shot.laser", 14);
    hands.ironHandProjectilePrefab = Resources().Load<GameObject>("Prefabs/Magic/PalmShot");
    hands.animationSpeed = 320;
    return hands;
});

const WeaponMaker lightningHands(WeaponType::LightningBallHands, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& hands = MakeHands<LightningBallHands>(object);
    hands.handsRenderer = MakeBending(object, "hands-lightning",
                                      {{{"Hand", {}, {-82, 0, 0}}}, {{"Arm", {-0.1f, 0.06f, 0.14f}, {-4, -6, 0}}}});
    hands.projectileSpawnPoint = Ref<Transform>(object.GetTransform().FindChildByName("BallPoint"));
    hands.lightningBallProjectilePrefab = Resources().Load<GameObject>("Prefabs/Magic/LightningBall");
    hands.sound = AddSource(object, MakeSound("electric", 6));
    return hands;
});

const WeaponMaker pistolHand(WeaponType::PistolHand, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& hand = MakeHands<PistolHand>(object);
    hand.muzzle = Ref<Transform>(object.GetTransform().FindChildByName("Muzzle"));
    if (hand.muzzle) BuildEffect("weapon-flash", hand.muzzle->gameObject);
    hand.prefabProjectile = Resources().Load<GameObject>("Prefabs/Magic/FingerShot");
    hand.sound = AddSource(object, MakeSound("shot", 23));
    return hand;
});

const WeaponMaker grabHands(WeaponType::GrabHands, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& tool = MakeHands<GrabHands>(object);
    tool.hitLayers = Layer::Mask(Layer::Default, Layer::Obstacle, Layer::GravyGunObject);
    for (const std::string side : {"Right", "Left"}) {
        const auto part = [&](const char* name) {
            return Ref<Transform>(object.GetTransform().FindChildByName(side + name));
        };
        const Ref<Transform> start = part("Rope");
        if (!start || !part("Hand")) continue;
        GameObject& rope = GameObject::Create("Line", start.Get());
        auto& line = rope.AddComponent<LineRenderer>();
        line.startWidth = line.endWidth = 0.03f;
        line.startColor = line.endColor = *PaletteColor("yellow");
        line.materials = {std::make_shared<Material>("Rope")};
        rope.SetActive(false);
        tool.hands.push_back({part("Hand"), part("Model"), part("Joint"), part("Line"), line});
    }
    tool.flySound = AddSource(object, MakeSound("whoosh", 41));
    tool.grabSound = AddSource(object, MakeSound("thud.plastic", 4));
    return tool;
});

}  // namespace

}  // namespace game
