#include "actors/Moves.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "actors/ActorAnimators.h"
#include "actors/ActorBeams.h"
#include "actors/ActorGun.h"
#include "actors/CombatActorBase.h"
#include "actors/attacks/DrillDamageArea.h"
#include "actors/attacks/DrillsEffect.h"
#include "actors/attacks/MovingBuffSpecialAttack.h"
#include "actors/attacks/SpawningEffectAttack.h"
#include "actors/attacks/WatermelonProjectile.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "actors/powers/AnimationEventsHandler.h"
#include "actors/powers/RocketProjectile.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "scene/FX.h"
#include "weapons/Pool.h"
#include "weapons/WaterProjectile.h"
#include "world/SoundsContainer.h"

namespace game {

namespace {

const Static<std::vector<MoveRow>> moves;

std::map<std::string, MoveMaker::Make, std::less<>>& Makers() {
    static std::map<std::string, MoveMaker::Make, std::less<>> makers;
    return makers;
}

Color ColorOf(const MoveRow& row, size_t index) {
    if (row.colors.empty()) return Color::White;
    return PaletteColor(row.colors[std::min(index, row.colors.size() - 1)]).value_or(Color::Magenta);
}

// Adds the heavy steps of giants.
AudioSource& HeavySteps(const MoveSite& body) {
    AudioSource& steps = body.Sound("thud.stone");
    steps.volume = 0.5f;
    auto& sounds = steps.gameObject.AddComponent<SoundsContainer>();
    for (unsigned i = 0; i < 3; ++i) sounds.AudioClips.push_back(MakeSound("thud.stone", i));
    body.actor.walkSounds = {};  // replaces the usual sound of steps in grass
    return steps;
}

// Returns what doesn't fit in the row, such as a range that only other kinds of moves have. Empty if all is right.
std::string ProblemOf(const MoveRow& move, const GameObject& object) {
    using namespace SpecialAttacks;
    const auto* power = object.GetComponent<SuperPowerBase>();
    const auto* spawning = object.GetComponent<SpawningEffectAttack>();
    const bool hasRange =
        power ? OneOf<"near", "afar">(move.range).IsKnown() : NameIn<SpecialAttackType>(move.range).IsKnown();
    if (!hasRange) return " has no range " + move.range;
    const bool waitsForBlow = power ? power->StrikesWithPose() : spawning && spawning->_triggeredByAnimation;
    return waitsForBlow && !HasBlow(move.pose) ? " never strikes with the pose " + move.pose : "";
}

void AddMoves(CombatActorBase& actor, const CatalogueRow& row) {
    auto& moments = actor.gameObject.AddComponent<AnimationEventsHandler>();
    ActorPoses poses;
    for (const std::string& name : row.moves) {
        const MoveRow* move = FindMove(name);
        const auto maker = move ? Makers().find(move->kind) : Makers().end();
        if (maker == Makers().end()) {
            LoggerHelper::LogError("Moves",
                                   row.type + ": there is no " +
                                       (move ? "kind " + move->kind + ", which " + name + " is" : "move " + name));
            continue;
        }
        GameObject& object = GameObject::Create(name, &actor.transform);
        object.GetTransform().SetLocalPosition(
            {0, std::min(actor.currentHeight * 0.6f, SuperPowerBase::HighestOrigin), 0});
        maker->second(MoveSite(actor, object, *move));
        if (const std::string problem = ProblemOf(*move, object); !problem.empty())
            LoggerHelper::LogError("Moves", name + ": a " + move->kind + problem);
        poses.leaves |= move->range == "OnDeath";
        if (move->pose.empty()) continue;
        (object.GetComponent<SuperPowerBase>()            ? poses.power
         : object.GetComponent<MovingBuffSpecialAttack>() ? poses.rush
                                                          : poses.special) = move->pose;
    }
    const MoveSite body(actor, actor.gameObject, {});
    moments.attackSound = body.Sound("squeak");
    moments.attackSound->volume = 0.4f;
    const auto puff = [&](const char* effect) {
        GameObject& object = body.Plain(effect, actor.transform, 0.7f);
        object.SetActive(false);
        return Ref<GameObject>(object);
    };
    moments.swooshFx = puff("dust");
    if (poses.leaves) moments._deathFx = puff("smoke");
    if (actor.currentHeight > 3) moments.stepsSound = HeavySteps(body);
    auto* animator = actor.GetComponent<Animator>();
    animator->SetController(actor.hasHumanoidSkeleton ? PersonAnimator(poses)
                                                      : CreatureAnimator(actor.gameObject, poses));
}

const ArchetypePart anyActor("*", 900, [](GameObjectType, const CatalogueRow& row, GameObject& root) {
    if (auto* actor = row.moves.empty() ? nullptr : root.GetComponent<CombatActorBase>()) AddMoves(*actor, row);
});

}  // namespace

const std::vector<MoveRow>& LoadMoves() {
    if (moves->empty())
        for (const char* file : {"moves/Powers", "moves/Attacks", "moves/Guns"})
            if (const auto rows = Resources().Load<std::vector<MoveRow>>(file))
                moves->insert(moves->end(), rows->begin(), rows->end());
    return *moves;
}

const MoveRow* FindMove(std::string_view name) {
    const auto found = std::ranges::find(LoadMoves(), name, &MoveRow::move);
    return found == LoadMoves().end() ? nullptr : &*found;
}

MoveMaker::MoveMaker(std::string kind, Make make) { Makers()[std::move(kind)] = std::move(make); }

// --- Where a move is built ---

MoveSite::MoveSite(CombatActorBase& actor, GameObject& object, const MoveRow& row)
    : actor(actor), object(object), row(row), size(std::max(actor.currentHeight / 1.9f, 0.5f)) {}

Transform& MoveSite::PointAt(std::string_view part) const {
    const float height = actor.currentHeight;
    const auto make = [&](Transform& parent, Vector3 place) -> Transform& {
        Transform& point = parent.AddChild("Point");
        point.SetPosition(place);
        return point;
    };
    Transform& root = actor.transform;
    if (part == "feet") return make(root, root.Position());
    if (!actor.hasHumanoidSkeleton) {
        const char* named = part == "eyes" ? "Eyes" : part == "head" ? "Mouth" : nullptr;
        if (Transform* found = named ? root.FindChildByName(named) : nullptr) return make(*found, found->Position());
        Transform* body = root.Find("Body");
        const float front = part == "chest" ? 0 : actor.currentSize * (part == "eyes" ? 0.35f : 0.8f);
        const float up = part == "eyes" ? 0.78f : part == "head" ? 0.65f : 0.5f;
        return make(body ? *body : root, root.TransformPoint({0, height * up, front}));
    }
    const auto bone = [&](HumanBone which) -> Transform& {
        Transform* found = root.FindChildByName(Info(which).name);
        return found ? *found : root;
    };
    if (part == "hand" || part == "left hand") {
        Transform& hand = bone(part == "hand" ? HumanBone::RightHand : HumanBone::LeftHand);
        return make(hand, hand.Position() + Vector3(0, -0.1f, 0) * size);
    }
    if (part == "head" || part == "eyes") {
        Transform& head = bone(HumanBone::Head);
        return make(head, head.Position() + Vector3(0, 0.24f, part == "eyes" ? 0.26f : 0.1f) * size);
    }
    Transform& chest = bone(HumanBone::Chest);
    return make(chest, chest.Position() + Vector3(0, 0.12f, 0.2f) * size);
}

Transform& MoveSite::FrontOf(std::string_view part) const {
    Transform& point = PointAt(part);
    if (part == "hand") return point;
    point.SetParent(&object.GetTransform());
    // Giants breathe and roar downwards, at enemies in front of their feet.
    const float above = point.Position().y - actor.transform.Position().y - 1;
    if (above > 2) point.SetRotation(Quaternion::LookRotation({0, -above, 0.4f * std::max(row.reach, 4.0f) * size}));
    return point;
}

GameObject& MoveSite::Plain(std::string_view name, Transform& at, float scale) const {
    GameObject& effect = GameObject::Create(std::string(name), &at);
    effect.GetTransform().SetLocalScale(Vector3::One * scale * size);
    BuildEffect(name, effect);
    return effect;
}

GameObject& MoveSite::Effect(std::string_view name, Transform& at, float scale) const {
    GameObject& effect = Plain(name, at, scale);
    effect.SetActive(false);
    if (row.colors.empty()) return effect;
    for (ParticleSystem* system : effect.GetComponentsInChildren<ParticleSystem>(true)) {
        system->startColor = ColorOf(row, 0);
        system->startColorTo = ColorOf(row, 1);
    }
    return effect;
}

AudioSource& MoveSite::Sound(std::string_view kind, bool loops) const {
    return AddPlacedSound(object.AddChild("Sound"), {.clip = MakeSound(kind, unsigned(actor.gameObjectType)),
                                                     .playOnWake = loops,
                                                     .loop = loops,
                                                     .volume = 0.7f,
                                                     .minDistance = 2 * size,
                                                     .maxDistance = 50});
}

void MoveSite::AddSound(GameObject& effect, std::string_view kind) const {
    if (kind.empty()) return;
    AudioSource& sound = Sound(kind);
    sound.playOnWake = true;
    sound.transform.SetParent(&effect.GetTransform(), false);
}

GameObject* MoveSite::Strike() const {
    if (row.strike.empty()) return nullptr;
    GameObject& effect = Effect(row.strike, FrontOf(row.at));
    AddSound(effect, row.sound);
    return &effect;
}

LaserStruct MoveSite::Beam(Transform& from) const {
    return ActorBeams::Make(from.gameObject, ColorOf(row, 0), 0.08f * size);
}

void MoveSite::AddCone() const {
    auto& cone = object.AddComponent<AngleAndRadiusHandler>();
    if (row.reach > 0) cone.attackRadius = row.reach * size;
    // Creatures with a long body keep their enemies farther away. Powers that throw something don't need this.
    if (!actor.hasHumanoidSkeleton && row.model.empty())
        cone.attackRadius = std::max(cone.attackRadius, row.reach + actor.currentSize);
    if (row.angle > 0) cone.attacklAngle = row.angle;
}

std::vector<Ref<Collider>> MoveSite::Colliders() const {
    std::vector<Ref<Collider>> all;
    for (Collider* collider : actor.GetComponentsInChildren<Collider>(true)) all.emplace_back(collider);
    return all;
}

Pool& MoveSite::ShotPool(GameObject& original) const {
    return object.AddChild("Pool").AddComponent<Pool>([&](Pool& pool) {
        pool.orig = original;
        pool.layer = ShotLayerOf(actor);
        pool.capacity = 2;
        pool.autoFillUp = false;  // most actors die before they have thrown much
        pool.ignoreCollisionWith = Colliders();
    });
}

GameObject& MoveSite::Thrown() const {
    GameObject& thrown = GameObject::CreateTemplate("Thrown");
    thrown.SetActive(false);
    auto& body = thrown.AddComponent<Body>();
    body.SetUsesGravity(false);
    body.SetInterpolated(true);
    auto& reach = thrown.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(0.2f * size);
    Looks(thrown.GetTransform(), "ball", 0.6f);
    Effect("throw-trail", thrown.GetTransform()).SetActive(true);
    GameObject& splash = Effect(row.strike.empty() ? "splash" : row.strike, thrown.GetTransform());
    AddSound(splash, row.sound2);
    auto& flight = thrown.AddComponent<WaterProjectile>();
    if (row.speed > 0) flight._speed = row.speed;
    flight._colliders.emplace_back(reach);
    flight.puddleFx = splash.GetTransform();
    return thrown;
}

GameObject& MoveSite::Rocket() const {
    GameObject& rocket = GameObject::CreateTemplate("Rocket");
    rocket.SetActive(false);
    auto& body = rocket.AddComponent<Body>();
    body.SetKinematic(true);
    auto& nose = rocket.AddComponent<BoxCollider>();
    nose.SetTrigger(true);
    nose.SetCenter({0, 0.5f, 0});  // the rocket flies at the feet of its victims, and this raises it to their bodies
    nose.SetSize(Vector3(0.3f * size, 0.8f, 0.6f * size));
    GameObject& model = Looks(rocket.GetTransform(), "weapons/rocket", 0.7f);
    model.GetTransform().SetLocalPosition(nose.Center());
    Plain("rocket-trail", model.GetTransform());
    auto& flight = rocket.AddComponent<RocketProjectile>();
    flight._model = model;
    flight._colliders.emplace_back(nose);
    flight._attackRadius = 2 * size;
    if (row.speed > 0) flight._speed = row.speed;
    GameObject& blast = Plain(row.strike.empty() ? "explosion" : row.strike, rocket.GetTransform(), 0.7f);
    blast.SetActive(false);
    blast.AddComponent<FX>()._destroyOnFinish = false;
    AddPlacedSound(blast, {.clip = MakeSound("bang", 3), .minDistance = 4, .maxDistance = 80});
    flight._explosionFx = blast;
    return rocket;
}

GameObject& MoveSite::Fruit() const {
    using SpecialAttacks::WatermelonProjectile;
    GameObject& fruit = GameObject::CreateTemplate("Fruit");
    fruit.SetActive(false);
    fruit.AddComponent<Body>().SetKinematic(true);
    auto& flight = fruit.AddComponent<WatermelonProjectile>();
    flight._damage = std::round(row.damage * size);
    if (row.speed > 0) flight._speed = row.speed;
    auto& reach = fruit.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(0.25f * size);
    reach.SetEnabled(false);
    flight._collider = reach;
    flight._watermelonModel = Looks(fruit.GetTransform(), "ball", 0.5f);
    for (int i = 0; i < 5; ++i) {
        GameObject& piece = fruit.AddChild("Piece");
        piece.SetLayer(Layer::IgnoreRaycast);
        piece.GetTransform().SetLocalPosition(Quaternion::Euler(0, 72.0f * float(i), 0) * Vector3(0, 0.05f, 0.1f) *
                                              size);
        Looks(piece.GetTransform(), "ball", 0.18f);
        piece.AddComponent<SphereCollider>().SetRadius(0.07f * size);
        auto& body = piece.AddComponent<Body>();
        body.SetMass(1);
        flight._pieces.emplace_back(body);
    }
    flight._explosionFx = Effect(row.strike, fruit.GetTransform());
    auto& burst = AddPlacedSound(
        fruit, {.clip = MakeSound(row.sound2.empty() ? "break" : row.sound2), .playOnWake = false, .minDistance = 3});
    flight._hitSFX = burst;
    return fruit;
}

GameObject& MoveSite::Area() const {
    using namespace SpecialAttacks;
    GameObject& area = GameObject::CreateTemplate("Area");
    area.SetActive(false);
    const auto setUp = [&](AoEDamageArea& blow) {
        blow._damage = std::round(row.damage * size);
        blow._radius = row.reach * size;
        blow._usePush = row.speed > 0;
        blow._pushForce = row.speed;
    };
    if (row.model.empty()) {
        Effect(row.strike, area.GetTransform()).SetActive(true);
        auto& blow = area.AddComponent<AoEDamageArea>();
        setUp(blow);
        blow._singleAttackOnStart = row.count <= 1;
        blow._damageOverTime = row.count > 1;
        blow._damageInterval = 0.7f;
        blow._duration = std::max(2.5f, 0.7f * float(row.count));
        return area;
    }
    auto& all = area.AddComponent<DrillsEffect>();
    const int count = std::max(row.count, 1);
    for (int i = 0; i < count; ++i) {
        GameObject& drill = area.AddChild("Drill");
        const float out = count > 1 ? 0.7f * row.reach * size : 0;
        drill.GetTransform().SetLocalPosition(Quaternion::Euler(0, 360.0f * float(i) / float(count), 0) *
                                              Vector3(0, 0, out));
        auto& blow = drill.AddComponent<DrillDamageArea>();
        setUp(blow);
        if (count > 1) blow._radius *= 0.55f;  // each drill covers a part of the ring
        GameObject& rising = drill.AddChild("Rising");
        GameObject& turning = rising.AddChild("Turning");
        Looks(turning.GetTransform(), "effects/drill", 1.5f, false);
        blow._models = {rising.GetTransform()};
        blow._modelsToRotate = {turning.GetTransform()};
        blow._rotationSpeed = 400;
        if (!row.strike.empty()) Effect(row.strike, drill.GetTransform()).SetActive(true);
        all._drills.emplace_back(drill.GetTransform());
    }
    return area;
}

void MoveSite::SetUpSpawning(SpecialAttacks::SpawningEffectAttack& attack) const {
    attack._triggeredByAnimation = attack.SpecialAttackType != SpecialAttacks::SpecialAttackType::OnDeath;
    attack._animationName = "Special";
    attack._animationEventsHandler = actor.GetComponent<AnimationEventsHandler>();
    attack._spawnPoint = PointAt("feet");
    if (row.reach > 0) attack._spawnedEffect = Area();
}

GameObject& MoveSite::Looks(Transform& parent, std::string_view otherwise, float length, bool centred) const {
    GameObject& pivot = GameObject::Create("Model", &parent);
    const auto model = Model::Load(row.model.empty() ? otherwise : row.model);
    const Bounds bounds = model->GetBounds();
    const Vector3 extent = bounds.Size();
    ModelOptions looks;
    looks.scale = length * size / std::max({extent.x, extent.y, extent.z, 0.01f});
    looks.colliders = false;
    if (!row.colors.empty()) looks.colors["main"] = ColorOf(row, 0);
    GameObject& body = pivot.AddChild("Body");
    if (centred) body.GetTransform().SetLocalPosition(bounds.center * -looks.scale);
    BuildModel(*model, body, looks);
    return pivot;
}

void MoveSite::SetUp(SuperPowerBase& power) const {
    power.attackLayers = Layer::Bodies | Layer::Mask(Layer::Character, Layer::Local);
    power.attackType = row.range == "afar" ? SuperPowerAttackType::Range : SuperPowerAttackType::Melee;
    if (row.damage > 0) power.damage = std::round(row.damage * size);
    if (row.time > 0) power.attackTime = row.time;
    if (row.every > 0) power.attacksDelayTime = row.every;
    if (row.rest > 0) power.pauseTime = row.rest;
    if (!row.effect.empty()) power.attackFx.emplace_back(Effect(row.effect, FrontOf(row.at)));
}

void MoveSite::SetUp(SpecialAttacks::SpecialAttack& attack) const {
    using SpecialAttacks::SpecialAttackType;
    if (const auto type = EnumFromName<SpecialAttackType>(row.range)) attack.SpecialAttackType = *type;
    if (row.time > 0) attack._duration = row.time;
    if (row.every > 0) attack._interval = row.every;
    if (row.chance > 0) attack._chancePercent = row.chance;
}

}  // namespace game
