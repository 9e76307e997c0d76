// The kinds of actors that lines of the catalogue can name, and their equipment.

#include <algorithm>
#include <cmath>
#include <map>

#include "actors/ActorAnimators.h"
#include "actors/ActorGun.h"
#include "actors/SimpleWeapon.h"
#include "actors/kinds/ActorKind.h"
#include "actors/kinds/FlyingEnemy.h"
#include "actors/kinds/LegsWormAnimation.h"
#include "actors/kinds/Omnidroid12.h"
#include "actors/kinds/Player.h"
#include "actors/kinds/ShooterActor.h"
#include "actors/kinds/Stalker.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

std::map<std::string, const ActorKind*>& Kinds() {
    static std::map<std::string, const ActorKind*> kinds;
    return kinds;
}

bool IsPerson(const CombatActorBase& actor) { return actor.hasHumanoidSkeleton; }

float SizeOf(const CombatActorBase& actor) { return std::max(actor.currentHeight, 0.3f) / 1.9f; }

// Adds a child object. `part` is its position as a part of the body's size: right, up and forward.
GameObject& AddPoint(CombatActorBase& actor, const char* name, Vector3 part) {
    const Bounds bounds = actor.interactableCollider->GetBounds();
    Transform* body = actor.transform.Find("Body");
    GameObject& point = GameObject::Create(name, body ? body : &actor.transform);
    point.GetTransform().SetPosition(actor.transform.Position() +
                                     Vector3::Scale(part, {bounds.extents.x, bounds.Max().y, bounds.Max().z}));
    return point;
}

// Adds an eye, in a person's face or in the upper front of another body. `side`: -1 or 1.
GameObject& AddEye(CombatActorBase& actor, float side) {
    Transform* head = IsPerson(actor) ? actor.transform.FindChildByName(Info(HumanBone::Head).name) : nullptr;
    if (!head) return AddPoint(actor, "Eye", {side * 0.3f, 0.78f, 0.7f});
    GameObject& eye = GameObject::Create("Eye", head);
    eye.GetTransform().SetLocalPosition(Vector3(side * 0.1f, 0.24f, 0.24f) * SizeOf(actor));
    return eye;
}

// --- Stalkers ---

void EquipStalker(CombatActorBase& actor, const CatalogueRow& row) {
    auto& stalker = static_cast<Stalker&>(actor);
    const auto glow = row.colors.find("beam");
    const Color color =
        glow == row.colors.end() ? Color::Hex(0xFF5A36) : PaletteColor(glow->second).value_or(Color::Hex(0xFF5A36));
    for (const float side : {-1.0f, 1.0f})
        stalker.beams.lasers.push_back(ActorBeams::Make(AddEye(actor, side), color, 0.05f * SizeOf(actor) + 0.02f));
    stalker.beams.aimController = actor.transform.AddChild("Aim");
    // The two beams burn for three seconds out of five, and from afar.
    actor.damage *= 1.5f;
    stalker._attackDistance = 22 + 4 * SizeOf(actor);
}

void EquipOmnidroid(CombatActorBase& actor, const CatalogueRow& row) {
    EquipStalker(actor, row);
    auto& droid = static_cast<Omnidroid12&>(actor);
    droid._attackAnimations = {"Fight"};  // the animator picks the blow
    droid._meleeRadius = actor.girth + 3;
    droid._meleeDamage = std::round(14 * SizeOf(actor));
    droid._meleeAttackTimer = 1;
}

// --- Gunmen ---

// Puts a gun of the player's weapons into the right hand. Returns its muzzle.
GameObject& AddGunInHand(CombatActorBase& actor, const char* model) {
    Transform* hand = actor.transform.FindChildByName(Info(HumanBone::RightHand).name);
    GameObject& gun = GameObject::Create("Gun", hand);
    // The barrel points along the arm.
    gun.GetTransform().SetLocalPose({0, -0.09f * SizeOf(actor), 0.02f}, Quaternion::Euler(90, 0, 0));
    BuildModel(model, gun, HeldModel(1.5f * SizeOf(actor)));
    gun.SetLayerInTree(actor.Layer());
    Transform* muzzle = gun.GetTransform().FindChildByName("Muzzle");
    return muzzle ? muzzle->gameObject : gun;
}

void EquipGunman(CombatActorBase& actor, const CatalogueRow&) {
    auto& gunman = static_cast<ShooterActor&>(actor);
    const ActorGun gun{.sound = "shot", .ratio = 1, .layer = ShotLayerOf(actor)};
    if (IsPerson(actor)) {
        gunman.simpleWeapon = gun.AddTo(AddGunInHand(actor, "weapons/pistol"));
        gunman.simpleWeapon->_id = -1;  // the first gun of a super power is number 0
    } else {
        // Two barrels that fire in turn.
        for (const float side : {-0.6f, 0.6f})
            gunman.shootPoints.emplace_back(AddPoint(actor, "Muzzle", {side, 0.55f, 0.9f}).GetTransform());
        gun.AddPool(actor.gameObject);
        gunman.shootSound = GameObject::Create("ShootSound", &actor.transform).AddComponent<AudioSource>();
        gunman.shootSound->clip = MakeSound("shot.rifle");
        gunman.shootSound->playOnWake = false;
        gunman.shootSound->spatialBlend = 1;
        gunman.shootSound->minDistance = 3;
        gunman.shootSound->maxDistance = 60;
    }
    gunman.modelForRotate = actor.transform;
    gunman.blockYRot = true;
    gunman.shootDistance = 28;
    gunman.rotateSpeed = 240;
}

// --- Flyers ---

// Limits how far a flyer's body leans, so that no saucer stands on its rim: the actor itself turns fully towards its
// target, even straight down.
class Leaning : public Component {
public:
    static constexpr float most = 28;  // degrees

    void Wake() override { looks = transform.Find("Body"); }
    void LateUpdate() override {
        const auto* flyer = GetComponent<FlyingEnemy>();
        if (!looks || !flyer || flyer->dead) return;  // a flyer that is glued onto a vehicle isn't one any more
        if (looks->LocalRotation() != shown) animated = looks->LocalRotation();
        const Vector3 ahead = transform.Forward();
        const float down = -std::asin(std::clamp(ahead.y, -1.0f, 1.0f)) * RadiansToDegrees;
        looks->SetLocalRotation(Quaternion::Euler(std::clamp(down, -most, most) - down, 0, 0) * animated);
        shown = looks->LocalRotation();
    }

private:
    Ref<Transform> looks;
    Quaternion animated, shown;  // `animated`: rotation that the animation gives; `shown`: rotation that was set last
};

void EquipFlyer(CombatActorBase& actor, const CatalogueRow&) {
    auto& flyer = static_cast<FlyingEnemy&>(actor);
    if (auto* feet = actor.GetComponent<NavAgent>()) DestroyNow(*feet);
    auto& sector = actor.gameObject.AddComponent<AngleAndRadiusHandler>();
    sector.attackRadius = 14;
    sector.attacklAngle = 70;
    flyer.attackLayers = Layer::Bodies | Layer::Mask(Layer::Character);
    const ActorGun gun{.sound = "shot.laser", .ratio = 1.2f, .layer = ShotLayerOf(actor)};
    flyer.weapon = gun.AddTo(AddPoint(actor, "Muzzle", {0, 0.2f, 0.6f}));
    GameObject& blast = GameObject::Create("Explosive", &actor.transform);
    blast.SetActive(false);
    BuildEffect("explosion", blast);
    flyer.ExplosiveFx = blast;
    auto& hum = AddPlacedSound(GameObject::Create("FlySound", &actor.transform),
                               {.clip = MakeSound("engine.electric", unsigned(actor.gameObjectType)),
                                .loop = true,
                                .minDistance = 3,
                                .maxDistance = 45});
    flyer.flySound = hum;
    actor.gameObject.AddComponent<Leaning>();
}

// --- Worms ---

// Adds the rings that follow the upright front of a worm. Some are hidden until it has killed somebody.
template <class Worm> void EquipWorm(CombatActorBase& actor, const CatalogueRow& row) {
    constexpr bool hasLegs = std::is_same_v<Worm, LegsWormAnimation>;
    constexpr int rings = 12;
    actor._customSize = actor.currentSize;  // the size without the tail
    auto& worm = actor.gameObject.AddComponent<Worm>();
    worm.spacing = 0.34f * row.scale;
    worm._smoothSpeed = 40;                          // high enough that no gaps appear when it runs
    Transform* body = actor.transform.Find("Body");  // the front moves with this part, which rears up and tips over
    GameObject& front = GameObject::Create("Front", body ? body : &actor.transform);
    front.GetTransform().SetPosition(actor.transform.TransformPoint(Vector3(0, 0.31f, -0.05f) * row.scale));
    worm._head = front.GetTransform();
    const auto model = Model::Load(row.model);
    const Color main = model ? model->ColorOf("main") : Color::White;
    for (int i = 0; i < rings; ++i) {
        GameObject& ring = GameObject::Create("Ring" + std::to_string(i + 1), &actor.transform);
        const float size = row.scale * (1 - 0.035f * float(i));
        ring.GetTransform().SetLocalPosition(Vector3(0, 0.31f, -0.5f * float(i + 1)) * row.scale);
        GameObject& looks = ring.AddChild("Body");
        BuildModel(hasLegs ? "monsters/worm-ring-legs" : "monsters/worm-ring", looks,
                   {.colors = {{"main", main}, {"belt", Color::Lerp(main, i % 2 ? Color::White : Color::Black, 0.25f)}},
                    .scale = size,
                    .colliders = false});
        ring.SetLayerInTree(Layer::Ragdoll);  // shots hit the things on this layer
        ring.AddComponent<Body>().SetKinematic(true);
        ring.AddComponent<SphereCollider>().SetRadius(0.28f * size);
        if constexpr (hasLegs) {
            auto& legs = ring.AddComponent<Animator>();
            legs.SetController(CreatureAnimator(ring));
            worm._bodyAnimators.emplace_back(legs);
        }
        ring.SetActive(i < worm._defaultSegments);
        worm._bodyParts.emplace_back(ring.GetTransform());
    }
}

const ActorKind kinds[] = {
    {"stalker", ActorKind::Make<Stalker>, EquipStalker},
    {"omnidroid", ActorKind::Make<Omnidroid12>, EquipOmnidroid},
    {"gunman", ActorKind::Make<ShooterActor>, EquipGunman},
    {"flyer", ActorKind::Make<FlyingEnemy>, EquipFlyer},
    {"player", ActorKind::Make<DevCOnline::Player>, nullptr},
    {"worm", nullptr, EquipWorm<WormAnimation>},
    {"legged worm", nullptr, EquipWorm<LegsWormAnimation>},
};

}  // namespace

ActorKind::ActorKind(std::string name, Maker make, Equipper equip) : make(make), equip(equip) {
    Kinds()[std::move(name)] = this;
}

const ActorKind* ActorKind::Find(const std::string& name) {
    if (name.empty()) return nullptr;
    const auto found = Kinds().find(name);
    if (found != Kinds().end()) return found->second;
    Log::Error("the catalogue names an unknown kind of actor: " + name);
    return nullptr;
}

}  // namespace game
