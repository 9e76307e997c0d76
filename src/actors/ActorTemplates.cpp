// Turns the people, monsters and animals of the catalogue into actors that fight, and sets their strength and speed.

#include <algorithm>
#include <cmath>

#include "actors/ActorActiveSound.h"
#include "actors/ActorAnimators.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/FightSoundsManager.h"
#include "actors/HS_Rotator.h"
#include "actors/Saddle.h"
#include "actors/SeenBounds.h"
#include "actors/kinds/ActorKind.h"
#include "actors/kinds/Enemy.h"
#include "actors/kinds/NormalAnimal.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Renderer.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "weapons/MuzzleFlash.h"

namespace game {

namespace {

// Values for a body 1.9 m high, used where neither the catalogue nor the player's settings say otherwise.
struct Strength {
    float health, damage;
    float speed;  // metres a second
};

ChapterType ChapterOf(GameObjectType type) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [each, row] : chapter.rows)
            if (each == type) return chapter.chapter;
    return ChapterType::None;
}

// Whether the type is the monster form of another type: CameraManMonster is, SeaMonster isn't.
bool IsOtherForm(std::string_view type) {
    constexpr std::string_view ending = "Monster";
    return type.ends_with(ending) && EnumFromName<GameObjectType>(type.substr(0, type.size() - ending.size()));
}

TypeOfActor SideOf(GameObjectType type, const CatalogueRow& row) {
    if (type == GameObjectType::ZoochosisParasite) return TypeOfActor::Parasite;
    if (row.archetype == "picture monster") return TypeOfActor::Vorlims;
    if (IsOtherForm(row.type)) return TypeOfActor::Monsters;
    if (row.archetype == "animal") return TypeOfActor::Animals;
    return ChapterOf(type) == ChapterType::Allies ? TypeOfActor::Allias : TypeOfActor::Enemies;
}

AudioSource& AddSound(GameObject& root, const char* name, const char* kind, unsigned seed) {
    GameObject& child = root.AddChild(name);
    return AddPlacedSound(
        child,
        {.clip = MakeSound(kind, seed), .playOnWake = false, .volume = 0.6f, .minDistance = 2, .maxDistance = 40});
}

FightSoundsManager& AddSounds(GameObject& root, const char* name, const char* kind) {
    AudioSource& source = AddSound(root, name, kind, 0);
    auto& sounds = source.gameObject.AddComponent<FightSoundsManager>();
    sounds.audioSource = source;
    for (unsigned seed = 0; seed < 4; ++seed) sounds.fightSounds.push_back(MakeSound(kind, seed));
    return sounds;
}

// Spreads an effect, which suits the height of an actor, over the whole width of a stout one. It would burn unseen in
// the body otherwise.
void SpreadOverBody(GameObject& effect, float girth) {
    constexpr float usual = 0.38f;  // girth for which effects are made, of an actor 1.9 m high
    const float width = std::max(girth / (usual * effect.GetTransform().LocalScale().x), 1.0f);
    for (auto* part : effect.GetComponentsInChildren<ParticleSystem>(true)) {
        part->shapeSize *= width;
        part->rate *= width;
    }
}

// Adds a fire round the middle of the body, which is heard while it is seen. Its child is the steam that rises when the
// fire goes out.
void AddFire(CombatActorBase& actor, float height, Transform* at) {
    GameObject& fire = GameObject::Create("Fire", at);
    fire.GetTransform().SetLocalScale(Vector3::One * std::max(height / 1.9f, 0.5f));
    GameObject& steam = fire.AddChild("Steam");
    BuildEffect("steam", steam);
    steam.SetActive(false);
    BuildEffect("fire", fire);
    SpreadOverBody(fire, actor.girth);
    AddPlacedSound(fire.AddChild("Crackling"),
                   {.clip = MakeSound("fire"), .loop = true, .minDistance = 2, .maxDistance = 30});
    fire.SetActive(false);
    actor.fireFx = fire;
}

// Actors without a ragdoll lie on their right side when they are dead: see the "Death" clip of creatures.
void AddDeathCollider(CombatActorBase& actor) {
    if (!actor.visual) return;
    auto& lying = actor.gameObject.AddComponent<BoxCollider>();
    const Bounds seen = SeenBounds(*actor.visual, actor.transform);
    const Vector3 size = seen.Size();
    lying.SetCenter({-seen.center.y, seen.center.x, seen.center.z});
    lying.SetSize({size.y, size.x, size.z});
    lying.SetEnabled(false);
    actor.deathCollider = lying;
}

// Adds the effects of hits and of an infection, and the growl of a creature that hunts.
void AddSigns(CombatActorBase& actor, CombatActorHealth& health, float height, bool growls) {
    Transform* signs = actor.signs.Get();
    GameObject& hit = GameObject::Create("Hit", signs);
    const Vector3 size = Vector3::One * std::max(height / 1.9f, 0.5f);
    hit.GetTransform().SetLocalPosition({0, height * 0.6f, 0});
    hit.GetTransform().SetLocalScale(size);
    BuildEffect("hurt", hit);
    health.hitFx = hit.AddComponent<MuzzleFlash>();
    GameObject& virus = GameObject::Create("Virus", signs);
    virus.GetTransform().SetLocalPosition({0, height * 0.5f, 0});
    virus.GetTransform().SetLocalScale(size);
    BuildEffect("virus", virus);
    SpreadOverBody(virus, actor.girth);
    virus.SetActive(false);
    actor.virusFx = {virus};
    if (!growls) return;
    AudioSource& growl = AddSound(actor.gameObject, "ActiveSound", "growl", unsigned(actor.gameObjectType));
    growl.loop = growl.playOnWake = true;
    growl.volume = 0.25f;
    growl.gameObject.SetActive(false);
    auto& active = actor.gameObject.AddComponent<ActorActiveSound>();
    active._actor = actor;
    active._activeSound = growl;
}

CombatActorBase& MakeActor(const CatalogueRow& row, const ActorKind* kind, GameObject& root) {
    if (kind && kind->make) return kind->make(root);
    if (row.archetype == "animal") return root.AddComponent<NormalAnimal>();
    if (row.archetype == "picture monster") return root.AddComponent<Enemy>();
    return root.AddComponent<CombatActorBase>();
}

void AddWalk(GameObject& root, float size, float speed, bool person) {
    auto& agent = root.AddComponent<NavAgent>();
    agent.speed = speed * Math::Clamp(std::sqrt(size), 0.7f, 1.6f);
    agent.acceleration = agent.speed * 4;
    agent.angularSpeed = 480;
    agent.SetEnabled(false);
    root.AddComponent<Animator>().SetController(person ? PersonAnimator() : CreatureAnimator(root));
    if (Transform* rotor = person ? root.GetTransform().FindChildByName("Rotor") : nullptr)
        rotor->gameObject.AddComponent<HS_Rotator>().degreesPerSecond = {0, 400, 0};
}

// Adds the zone that a blow reaches. It is low enough to touch the player even if the actor's body is high above the
// ground.
Collider& AddReach(GameObject& root, const Bounds& bounds, float height) {
    GameObject& arms = root.AddChild("Reach");
    arms.SetLayer(Layer::ActorReach);
    auto& reach = arms.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(std::max(bounds.extents.x * 0.7f, bounds.extents.z) + 0.75f);
    reach.SetCenter({0, std::min(height / 2, 1.0f), 0});
    return reach;
}

// The point where a rope holds the actor: a person's chest, the middle of all others.
Transform& FindRopePoint(GameObject& root, float height, bool person) {
    Transform* chest = person ? root.GetTransform().FindChildByName(Info(HumanBone::Chest).name) : nullptr;
    if (chest) return *chest;
    Transform* looks = root.GetTransform().Find("Body");
    return (looks ? *looks : root.GetTransform()).AddChild("Middle", {0, height * 0.55f, 0});
}

void AddActor(GameObjectType type, const CatalogueRow& row, GameObject& root, const Strength& strength) {
    const bool person = row.archetype == "humanoid";
    const ActorKind* kind = ActorKind::Find(row.kind);
    CombatActorBase& actor = MakeActor(row, kind, root);
    actor.gameObjectType = type;
    actor.typeOfActor = SideOf(type, row);
    actor.transformable =
        actor.typeOfActor == TypeOfActor::Allias && EnumFromName<GameObjectType>(row.type + "Monster");
    actor.hasHumanoidSkeleton = person;
    actor.NonHumanoidRig = !person;
    if (actor.typeOfActor == TypeOfActor::Allias) {
        root.SetTag("Allies");
        root.SetLayer(Layer::GravyGunObject);
    }

    actor.interactableCollider = root.GetComponent<Collider>();
    const Bounds bounds = actor.interactableCollider ? actor.interactableCollider->GetBounds() : Bounds{};
    const float height = std::max(bounds.Max().y, 0.3f), size = height / 1.9f;
    actor.currentHeight = height;
    actor.currentSize = bounds.Max().z;  // metres; new actors are placed so far from the player
    actor.customHeight = height + 0.3f;
    actor.stride = size;
    actor.girth = std::max(bounds.extents.x, bounds.extents.z) * (person ? 1.2f : 0.8f);
    // The tool gun's copies stand half of the height apart, and wide actors farther.
    if (auto* thing = root.GetComponent<InteractableGravyObject>())
        thing->offsetForX5 = std::max(1.0f, 2.2f * bounds.extents.x / (height / 2));
    actor.heightGroundCheck = 1.3f;
    actor.widthGroundCheck = std::max(bounds.extents.x, 0.3f);
    actor.meshRenderer = root.GetComponentInChildren<Renderer>(true);

    // Giants do more damage and strike less often.
    actor.damage = std::round(strength.damage * size);
    actor.timeBetweenAttack = Math::Clamp(std::sqrt(size), 0.8f, 2);
    GameObject& signs = root.AddChild("Signs");
    actor.signs = signs.GetTransform();
    auto& health = root.AddComponent<CombatActorHealth>();
    health.maxHP = row.health > 0 ? row.health : std::round(strength.health * size);
    health.damageSound = AddSound(signs, "DamageSound", "hit", unsigned(type));

    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>().height = height + 0.3f;

    AddWalk(root, size, strength.speed, person);
    actor.fightCollider = AddReach(root, bounds, height);
    if (auto* body = root.GetComponent<Body>()) {
        body->SetKinematic(true);
        body->SetFrozenAxes(Freeze::Rotation);
    }
    actor.ropePoint = FindRopePoint(root, height, person);
    AddFire(actor, height, &signs.GetTransform());
    if (Transform* looks = root.GetTransform().Find("Body")) actor.visual = looks->gameObject;
    GameObject& puff = signs.AddChild("Puff");
    BuildEffect("dust", puff);
    puff.SetActive(false);
    actor.bloodFx = puff;
    actor.dieSound = AddSound(signs, "DieSound", height > 3 ? "squeak.big" : "squeak", unsigned(type));
    actor.fightSoundsManager = AddSounds(root, "FightSounds", "whoosh");
    actor.walkSounds = AddSounds(root, "WalkSounds", "step.grass");
    AddSigns(actor, health, height, row.archetype == "creature");
    if (!root.GetComponent<QelRagdoll>() && actor.typeOfActor != TypeOfActor::Vorlims) AddDeathCollider(actor);
    if (kind && kind->equip) kind->equip(actor, row);
    // Large allies can be ridden.
    if (actor.typeOfActor == TypeOfActor::Allias && !actor.Flies() && (height > 2.5f || !person)) AddSaddle(actor);
}

ArchetypePart::Build Kind(Strength strength) {
    return [=](GameObjectType type, const CatalogueRow& row, GameObject& root) { AddActor(type, row, root, strength); };
}

// Groups looping sounds so that they can be switched off while the actor is dead or frozen. They get a parent of their
// own, as some sounds switch their own objects.
const ArchetypePart voices("*", 950, [](GameObjectType, const CatalogueRow&, GameObject& root) {
    auto* actor = root.GetComponent<CombatActorBase>();
    if (!actor) return;
    for (AudioSource* sound : root.GetComponentsInChildren<AudioSource>(true)) {
        if (!sound->loop || &sound->gameObject == &root) continue;
        GameObject& voice = GameObject::Create("Voice", sound->transform.Parent());
        sound->transform.SetParent(&voice.GetTransform(), false);
        actor->deactivateOnDie.emplace_back(voice);
    }
});

const ArchetypePart kinds[] = {
    {"humanoid", 400, Kind({100, 7, PersonRunSpeed})},
    {"picture monster", 400, Kind({60, 8, 5})},
    {"creature", 400, Kind({120, 8, 3.6f})},
    {"animal", 400, Kind({60, 5, 2.4f})},
};

}  // namespace

}  // namespace game
