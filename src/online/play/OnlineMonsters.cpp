// The simpler fighters that space missions and rooms can spawn, by the names of their templates.

#include "actors/ActorAnimators.h"
#include "actors/FightSoundsManager.h"
#include "catalogue/FacePicture.h"
#include "catalogue/ragdoll/QelRagdollOnline.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "online/play/NetGGItemCore.h"
#include "online/play/OnlineActorKinds.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "weapons/Explosion.h"
#include "weapons/MuzzleFlash.h"

namespace game::TarnwickOnline {

namespace {

// Adds what all fighters have in common, once their looks are built.
template <class T> T& Finish(GameObject& object, const char* name, float hp, float height) {
    object.SetLayerInTree(Layer::Enemy);
    object.SetTag("Enemy");
    auto& own = object.AddComponent<Body>();
    own.SetKinematic(true);
    own.SetMass(80);
    auto& health = object.AddComponent<CombatActorHealth>();
    health.maxHP = hp;
    auto& actor = object.AddComponent<T>();
    actor._name = name;
    object.AddComponent<NavAgent>([](NavAgent& agent) {
        agent.speed = 3.5f;
        agent.stoppingDistance = 1.8f;
        agent.SetEnabled(false);
    });
    object.AddComponent<GGItem_Actor>();
    GameObject& fire = object.AddChild("Fire", {0, height * 0.5f, 0});
    GameObject& steam = fire.AddChild("Steam");
    BuildEffect("steam", steam);
    steam.SetActive(false);
    BuildEffect("fire", fire);
    AddPlacedSound(fire, {.clip = MakeSound("fire"), .loop = true, .volume = 0.35f});
    fire.SetActive(false);
    actor.fireFx = fire;
    GameObject& virus = object.AddChild("Virus", {0, height * 0.6f, 0});
    BuildEffect("virus", virus);
    virus.SetActive(false);
    actor.virusFx = virus;
    GameObject& hurt = object.AddChild("Hurt", {0, height * 0.6f, 0});
    BuildEffect("hurt", hurt);
    health.hitFx = hurt.AddComponent<MuzzleFlash>();
    health.damageSound = AddPlacedSound(hurt, {.clip = MakeSound("hit", 3), .playOnWake = false, .minDistance = 4});
    GameObject& sounds = object.AddChild("Sounds");
    auto& source = AddPlacedSound(sounds, {.playOnWake = false, .minDistance = 4});
    auto& blows = sounds.AddComponent<FightSoundsManager>();
    blows.audioSource = source;
    for (unsigned i = 0; i < 3; ++i) blows.fightSounds.push_back(MakeSound("hit", i));
    auto& view = object.AddComponent<NetworkView>();
    view.observed = {actor, health};
    return actor;
}

template <class T> T& MakePerson(GameObject& object, const char* name, const HumanoidLooks& looks, float hp) {
    BuildHumanoid(looks, object);
    object.AddComponent<Animator>().SetController(PersonAnimator());
    auto& capsule = object.AddComponent<CapsuleCollider>();
    capsule.SetHeight(looks.height);
    capsule.SetRadius(looks.height * 0.19f);
    capsule.SetCenter({0, looks.height / 2, 0});
    T& actor = Finish<T>(object, name, hp, looks.height);
    if (Transform* hips = AddRagdollParts(object, looks.height)) {
        auto& ragdoll = object.AddComponent<TessiqCOnline::Flomerant::Scripts::Charachter::QelRagdoll>();
        ragdoll._hipsTransform = *hips;
        auto& body = object.AddComponent<InteractableGravyObject>();
        body.rootBone = *hips;
        body.qelRagdoll = ragdoll;
        hips->gameObject.AddComponent<RootBoneRagdoll>();
    }
    return actor;
}

template <class T> T& MakeCreature(GameObject& object, const char* name, const char* model, float hp, float height) {
    GameObject& figure = object.AddChild("Body");
    BuildModel(model, figure, {.colors = {}, .colliders = false});
    auto& box = object.AddComponent<BoxCollider>();
    box.SetCenter({0, height / 2, 0});
    box.SetSize({height * 0.6f, height, height * 0.6f});
    object.AddComponent<Animator>().SetController(CreatureAnimator(object));
    T& actor = Finish<T>(object, name, hp, height);
    object.AddComponent<InteractableGravyObject>();
    return actor;
}

GameObject* MakePictureMonster() {
    GameObject& object = GameObject::CreateTemplate("Vorlim");
    SpriteRenderer& face = BuildPictureMonster(DrawFaceAtRest(5, "grinning purple ape, yellow eyes, teal ground, rays"),
                                               object.AddChild("Body"), {.colors = {}, .colliders = false});
    auto& box = object.AddComponent<BoxCollider>();
    box.SetCenter({0, 1.1f, 0});
    box.SetSize({1.5f, 2.1f, 0.6f});
    object.AddComponent<Animator>().SetController(CreatureAnimator(object));
    auto& monster = Finish<Enemy>(object, "Vorlim", 100, 2);
    monster.typeOfActor = TypeOfActor::Vorlims;
    monster.enemyTypes = {TypeOfActor::Player, TypeOfActor::Allias, TypeOfActor::Enemies};
    monster._iconRenderer = face;
    object.AddComponent<InteractableGravyObject>();
    return &object;
}

GameObject* MakeToilet() {
    GameObject& object = GameObject::CreateTemplate("GToilet");
    MakeCreature<Enemy>(object, "Flush", "toilets/flush", 100, 1.9f);
    return &object;
}

GameObject* MakeAgent() {
    GameObject& object = GameObject::CreateTemplate("Agent");
    HumanoidLooks looks;
    looks.colors = {{"top", *PaletteColor("dark")}, {"trousers", *PaletteColor("dark")}};
    looks.wears = {"hair-short"};
    auto& agent = MakePerson<Ally>(object, "Agent", looks, 150);
    agent.typeOfActor = TypeOfActor::Allias;
    agent.enemyTypes = {TypeOfActor::Enemies, TypeOfActor::Vorlims};
    object.SetTag("Allies");
    return &object;
}

// Gives the fighter a gun. `flash` is the size of its muzzle flash in relation to that of a gun in the hand.
Transform& AddMuzzle(GameObject& object, Vector3 place, float flash) {
    GameObject& muzzle = object.AddChild("Muzzle", place);
    muzzle.GetTransform().SetLocalScale(Vector3::One * flash);
    BuildEffect("weapon-flash", muzzle);
    muzzle.AddComponent<MuzzleFlash>();
    object.GetComponentInChildren<FightSoundsManager>(true)->fightSounds = {MakeSound("shot", 5)};
    return muzzle.GetTransform();
}

GameObject* MakeShooter() {
    GameObject& object = GameObject::CreateTemplate("Shooter");
    auto& shooter = MakeCreature<ShooterActor>(object, "Private Privy", "toilets/soldier", 160, 2.1f);
    shooter.timeBetweenAttack = 1.6f;
    shooter.shootPoint = AddMuzzle(object, {0, 1.5f, 1}, 3);
    return &object;
}

GameObject* MakeStalker() {
    GameObject& object = GameObject::CreateTemplate("Stalker");
    auto& stalker = MakeCreature<Stalker>(object, "Stalker", "toilets/scientist", 180, 2);
    stalker.damage = 1;
    stalker.timeBetweenAttack = 0.1f;
    stalker.laserStart = object.AddChild("Eye", {0, 1.7f, 0.4f}).GetTransform();
    GameObject& beam = object.AddChild("Laser");
    beam.SetActive(false);
    AddPlacedSound(beam, {.clip = MakeSound("electric"), .loop = true, .volume = 0.35f, .minDistance = 4});
    object.GetComponentInChildren<FightSoundsManager>(true)->fightSounds.clear();
    auto& line = beam.AddComponent<LineRenderer>();
    line.startWidth = line.endWidth = 0.08f;
    line.startColor = line.endColor = *PaletteColor("red+");
    auto light = std::make_shared<Material>("Laser");
    light->unlit = true;
    line.materials = {light};
    line.castsShadows = false;
    stalker.laser = line;
    GameObject& sparks = object.AddChild("Burn");
    BuildEffect("beam-hit", sparks);
    sparks.SetActive(false);
    stalker.hitEffect = sparks.GetTransform();
    return &object;
}

GameObject* MakeFlyer() {
    GameObject& object = GameObject::CreateTemplate("Flyer");
    auto& flyer = MakeCreature<ShooterActor>(object, "Buzzer", "quadcopter", 80, 0.8f);
    flyer._canFly = true;
    flyer.timeBetweenAttack = 2;
    flyer.shootPoint = AddMuzzle(object, {0, 0.8f, 0.9f}, 1);
    flyer.blast = AddExplosion(object, "Explosive", 20, {0, 0.4f, 0});
    return &object;
}

GameObject* MakeBullet() {
    GameObject& object = GameObject::CreateTemplate("ToiletBullet");
    GameObject& model = object.AddChild("Model");
    BuildModel("weapons/toilet-bullet", model, {.colors = {}, .scale = 0.1f, .colliders = false});
    GameObject& boom = object.AddChild("Boom");
    BuildEffect("splash", boom);
    AddPlacedSound(boom, {.clip = MakeSound("water", 4)});
    boom.SetActive(false);
    auto& bullet = object.AddComponent<ToiletBullet>();
    bullet.model = model;
    bullet.boomFx = boom;
    auto& view = object.AddComponent<NetworkView>();
    view.observed = {bullet};
    return &object;
}

const ResourceMaker<GameObject> picture("Network/Prefabs/Characters/Vorlim", MakePictureMonster),
    toilet("Network/Prefabs/Items/Enemies/GToilet", MakeToilet), agent("Network/Prefabs/Items/Allies/Agent", MakeAgent),
    shooter("Network/Prefabs/Items/Enemies/Shooter", MakeShooter),
    stalker("Network/Prefabs/Items/Enemies/Stalker", MakeStalker),
    flyer("Network/Prefabs/Items/Enemies/Flyer", MakeFlyer),
    bullet("Network/Prefabs/Projectiles/ToiletBullet", MakeBullet);

}  // namespace

}  // namespace game::TarnwickOnline
