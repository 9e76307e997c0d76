#include "actors/Saddle.h"

#include <algorithm>

#include "actors/ActorGun.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/SimpleWeapon.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Bullet.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"
#include "weapons/WeaponsController.h"

namespace game {

void AddSaddle(CombatActorBase& actor) {
    GameObject& object = GameObject::Create("Saddle", &actor.transform);
    object.AddComponent<Body>().SetKinematic(true);
    auto& saddle = object.AddComponent<Trundor::CarController>();
    saddle.isCharacter = true;
    saddle.SetEnabled(false);                                          // there is no engine to run
    saddle.camOffset = Vector3(0.38f, 0.1f, 0) * actor.currentHeight;  // over the actor's shoulder, towards its targets
    auto& health = object.AddChild("Rider").AddComponent<CharacterHealth>();
    health.SetEnabled(false);  // enabled while the player rides
    saddle.characterHealth = health;

    GameObject& zone = object.AddChild("EnterZone");
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& reach = zone.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 1, 0});
    reach.SetRadius(actor.girth + 1.8f);
    GameObject& exit = zone.AddChild("Exit", {-actor.girth - 1, 0.1f, 0});
    auto& door = zone.AddComponent<CarEnterTrigger>();
    door.isCharacter = true;
    door.ExitPosition = exit.GetTransform();
}

// --- Cannons ---

static GameObject& MakeBall(const MoveSite& site) {
    GameObject& ball = MakeActorShot();
    ball.GetComponent<MeshRenderer>()->mesh = nullptr;
    site.Looks(ball.GetTransform(), "bowling-ball", 0.14f);
    ball.GetComponent<SphereCollider>()->SetRadius(0.07f * site.size);
    ball.GetComponent<Bullet>()->impact = site.Plain("slam-dust", ball.GetTransform(), 0.5f).GetTransform();
    ball.GetComponent<Bullet>()->impact->gameObject.SetActive(false);
    return ball;
}

// Adds cannons to the shoulders of actors that wear them. The rider fires them.
static const ArchetypePart cannons("humanoid", 910, [](GameObjectType, const CatalogueRow& row, GameObject& root) {
    auto* actor = root.GetComponent<CombatActorBase>();
    Transform* chest = root.GetTransform().FindChildByName(Info(HumanBone::Chest).name);
    if (!chest || !std::ranges::count(row.wears, "cannons") || !root.GetComponentInChildren<CarEnterTrigger>(true))
        return;
    const MoveSite site(*actor, root, {});
    auto& battery = GameObject::Create("Cannons", chest).AddComponent<WeaponsController>();
    GameObject& ball = MakeBall(site);
    for (const float side : {-1.0f, 1.0f}) {
        GameObject& muzzle = GameObject::Create("Muzzle", &battery.transform);
        muzzle.GetTransform().SetLocalPosition(Vector3(0.44f * side, 0.47f, 0.55f) * site.size);
        SimpleWeapon& gun = ActorGun{.sound = "shot.launcher", .ratio = 0.6f, .layer = Layer::AllyShots}.AddTo(muzzle);
        gun._id = int(battery.weapons.size());
        gun.pool->orig = ball;
        gun.muzzleFlash->transform.SetLocalScale(Vector3::One * site.size);
        battery.weapons.emplace_back(gun);
    }
});

}  // namespace game
