#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Decal.h"
#include "engine/render/Light.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "weapons/Bullet.h"
#include "weapons/WeaponType.h"
#include "weapons/legacy/OnlineKit.h"
#include "world/Bomb.h"

namespace game {
namespace {

using namespace Ombrevo::Kestrune::Legacy;
namespace online = OmbrevoCOnline::Kestrune::Legacy;

GameObject& MakeBall(std::string_view tag, int layer, Vector3 place) {
    GameObject& ball = GameObject::Create("Ball");
    ball.SetTag(tag);
    ball.SetLayer(layer);
    ball.GetTransform().SetPosition(place);
    ball.AddComponent<SphereCollider>();
    ball.AddComponent<Body>().SetUsesGravity(false);
    return ball;
}

template <class T> T& MakeShot(Vector3 place = {0, 5, 0}) {
    T& shot = MakeBall("Untagged", Layer::AllyShots, place).AddComponent<T>();
    // The shot hits only what the test makes it touch.
    shot.gameObject.template GetComponent<Collider>()->SetTrigger(true);
    return shot;
}

void Touch(Component& shot, GameObject& other) {
    Collision contact;
    contact.ownCollider = shot.GetComponent<Collider>();
    contact.collider = other.GetComponent<Collider>();
    contact.body = other.GetComponent<Body>();
    contact.contacts = {{shot.transform.Position(), Vector3::Right}};
    shot.OnCollisionEnter(contact);
}

GameObject& PutThing(const char* name, Vector3 place) {
    return Instantiate(*Resources().Load<GameObject>(std::string("Prefabs/Range/") + name), place, {});
}

void Shoot(Vector3 from, Vector3 at) {
    GameObject& bullet =
        Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/Bullet"), from, Quaternion::LookRotation(at - from));
    bullet.SetActive(true);
}

template <class Shot> void ExpectHits(const char* tag, int layer, float damage, bool spent) {
    SCOPED_TRACE(std::string(tag) + " on layer " + std::to_string(layer));
    GameObject& victim = MakeBall(tag, layer, {0, 20, 0});
    auto& health = victim.AddComponent<CombatActorHealth>();
    health.currentHp = 100;
    auto& shot = MakeShot<Shot>();
    shot.minDestroyTime = shot.maxDestroyTime = 1;
    Touch(shot, victim);
    EXPECT_EQ(health.currentHp, 100 - damage);
    EXPECT_EQ(shot.gameObject.IsDestroying(), spent);
    DestroyNow(victim);
}

TEST(LegacyProjectile, OneContactCountsAsAllThatItIs) {
    ActorWorld world;
    ExpectHits<Projectile>("Enemy", Layer::Enemy, 30, true);
    ExpectHits<Projectile>("Enemy", Layer::Ragdoll, 60, true);
    ExpectHits<Projectile>("Untagged", Layer::Ragdoll, 30, false);
    ExpectHits<Projectile>("Allies", Layer::GravyGunObject, 30, false);
    ExpectHits<online::Projectile>("Enemy", Layer::Ragdoll, 60, true);
    ExpectHits<online::Projectile>("Allies", Layer::GravyGunObject, 0, false);

    auto &one = MakeShot<Projectile>(), &other = MakeShot<Projectile>();
    one.destroyOnImpact = other.destroyOnImpact = true;
    Touch(one, other.gameObject);
    EXPECT_FALSE(one.gameObject.IsDestroying()) << "shots pass each other";

    GameObject& mark = GameObject::CreateTemplate("Mark");
    one.dirtImpactPrefabs = {mark};
    Touch(one, MakeBall("Metal", Layer::Default, {0, 20, 0}));
    EXPECT_FALSE(GameObject::Find("Mark(Clone)")) << "metal has no marks of its own";
    Touch(other, MakeBall("Untagged", Layer::Default, {0, 20, 0}));
    other.dirtImpactPrefabs = {mark};
    Touch(other, MakeBall("Dirt", Layer::Default, {0, 20, 0}));
    ASSERT_TRUE(GameObject::Find("Mark(Clone)"));
    EXPECT_EQ(GameObject::Find("Mark(Clone)")->GetTransform().Forward(), Vector3::Right);
}

TEST(LegacyProjectile, SetsOffBombsOnlyOffline) {
    ActorWorld world;
    for (const bool inRoom : {false, true}) {
        GameObject& object = MakeBall("Bombs", Layer::GravyGunObject, {0, 20, 0});
        const Ref<Bomb> bomb(object.AddComponent<Bomb>());
        world.RunFrames(2);
        Touch(inRoom ? static_cast<Component&>(MakeShot<online::Projectile>()) : MakeShot<Projectile>(), object);
        world.RunSeconds(0.5);
        EXPECT_EQ(bool(bomb), inRoom);
    }
}

TEST(LegacyRocket, HurtsFoesAndInARoomPushesWhatIsAround) {
    ActorWorld world;
    auto& foe = world.Spawn(GameObjectType::CameraMan, {6, 0, 0}, TypeOfActor::Enemies);
    auto& friendly = world.Spawn(GameObjectType::CameraMan, {-6, 0, 0}, TypeOfActor::Allias);
    foe.gameObject.SetTag("Enemy");
    friendly.gameObject.SetTag("Enemy");
    const float fullFoe = foe.health->currentHp, fullFriend = friendly.health->currentHp;
    GameObject& crate = MakeBall("Untagged", Layer::GravyGunObject, {0, 4, 5});
    auto& body = *crate.GetComponent<Body>();

    auto& rocket = MakeShot<ProjectileScript>({0, 4, 0});
    rocket.radius = 12;
    Touch(rocket, MakeBall("Player", Layer::Character, {0, 20, 0}));
    EXPECT_FALSE(rocket.hasCollided);
    Touch(rocket, crate);
    Touch(rocket, crate);  // only one blast, however many contacts a physics step has
    EXPECT_LE(foe.health->currentHp, fullFoe - 60);
    EXPECT_EQ(friendly.health->currentHp, fullFriend);
    world.RunFrames(4);
    EXPECT_LT(body.Velocity().Length(), 0.01f);

    auto& roomRocket = MakeShot<online::ProjectileScript>({0, 4, 0});
    roomRocket.radius = 12;
    Touch(roomRocket, crate);
    world.RunFrames(4);
    EXPECT_GT(body.Velocity().z, 1);
}

TEST(ShootingRange, OneShotSetsOffARowOfBarrelsOneByOne) {
    ActorWorld world;
    std::vector<Ref<GameObject>> row;
    for (int i = 0; i < 3; ++i) row.emplace_back(PutThing("FuelBarrel", {5.0f * float(i), 0, 6}));
    const Ref<GameObject> lonely(PutThing("FuelBarrel", {-20, 0, 6}));
    const Ref<GameObject> target(PutThing("Target", {0, 0, 10}));
    GameObject& crate = MakeBall("Untagged", Layer::GravyGunObject, {0, 1, 8});
    world.RunSeconds(0.2);
    Shoot({0, 0.6f, 0}, {0, 0.6f, 6});
    ASSERT_TRUE(world.RunUntil([&] { return !row[0]; }, 1));
    EXPECT_TRUE(row[1] && row[2]);
    EXPECT_TRUE(target->GetComponent<TargetScript>()->isHit);
    world.RunSeconds(0.6);
    EXPECT_FALSE(row[1] || row[2]);
    EXPECT_TRUE(GameObject::Find("Burst Barrel(Clone)"));
    EXPECT_TRUE(lonely);
    EXPECT_GT(crate.GetComponent<Body>()->Velocity().z, 1);
    world.RunSeconds(11);
    EXPECT_FALSE(GameObject::Find("Burst Barrel(Clone)")) << "the wrecks go away";
}

TEST(ShootingRange, FireAndLaserSetOffBarrelsAndTanks) {
    using Ombrevo::Kestrune::WeaponType;
    for (const WeaponType type : {WeaponType::FlameThrower, WeaponType::LaserGun})
        for (const char* name : {"FuelBarrel", "GasTank"}) {
            SCOPED_TRACE(std::string(name) + " and " + std::string(NameOf(type)));
            BuilderScene scene;
            const Ref<GameObject> thing(PutThing(name, scene.player.transform.Position() + Vector3(0, 0, 4)));
            scene.Take(type);
            scene.LookAt(thing->GetTransform().Position() + Vector3::Up * 0.5f);
            scene.HoldFire(true);
            EXPECT_TRUE(scene.RunUntil([&] { return !thing; }, 5));
        }
}

TEST(ShootingRange, TheLaserFellsATargetEachTimeItStandsUp) {
    BuilderScene scene;
    const auto& target =
        *PutThing("Target", scene.player.transform.Position() + Vector3(0, 0, 6)).GetComponent<TargetScript>();
    scene.Take(Ombrevo::Kestrune::WeaponType::LaserGun);
    scene.LookAt(target.board->GetComponentInChildren<Collider>()->GetBounds().center);
    for (const char* beam : {"first", "second"}) {
        scene.HoldFire(true);
        scene.RunFrames(2);
        scene.HoldFire(false);
        scene.RunFrames(2);
        EXPECT_TRUE(target.isHit) << beam;
        ASSERT_TRUE(scene.RunUntil([&] { return !target.isHit; }, 6));
        scene.RunSeconds(1);
    }
}

TEST(ShootingRange, AGasTankFliesOffUnlessABlastReachesIt) {
    ActorWorld world;
    const Ref<GameObject> shot(PutThing("GasTank", {0, 0, 6})), blown(PutThing("GasTank", {30, 0, 6}));
    PutThing("FuelBarrel", {33, 0, 6}).GetComponent<ExplosiveBarrelScript>()->isHit = true;
    world.RunSeconds(0.4);
    EXPECT_FALSE(blown);

    Shoot({0, 0.6f, 0}, {0, 0.6f, 6});
    float height = 0;
    const double start = Time().Now();
    ASSERT_TRUE(world.RunUntil(
        [&] {
            if (shot) height = std::max(height, shot->GetTransform().Position().y);
            return !shot;
        },
        3));
    EXPECT_GT(height, 4);
    EXPECT_GT(Time().Now() - start, 1.4);
}

TEST(ShootingRange, TargetsFallToEveryWeaponAndStandUpAgain) {
    ActorWorld world;
    GameObject& target = PutThing("Target", {0, 0, 6});
    const Transform& board = *target.GetTransform().Find("Board");
    auto lies = [&] { return board.Up().y < 0.3f; };
    target.GetTransform().SetEulerAngles({0, 180, 0});  // turns the target's front to the shooter
    world.RunFrames(2);
    Shoot({0, 1.4f, 0}, {0, 1.4f, 6});
    ASSERT_TRUE(world.RunUntil(lies, 1));
    EXPECT_GT(board.Up().z, 0.5f) << "away from the shot";
    ASSERT_TRUE(world.RunUntil([&] { return board.Up().y > 0.99f; }, 6));
    world.RunSeconds(0.6);
    EXPECT_FALSE(target.GetComponent<TargetScript>()->isHit);

    GameObject& grenade = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/Grenade"), {0, 1, 8}, {});
    world.RunFrames(2);
    grenade.GetComponent<Bomb>()->Explosion(Vector3::Up);
    EXPECT_TRUE(world.RunUntil(lies, 1));
}

TEST(ShootingRange, BlastsBurnTheGroundBelowLooseThings) {
    for (const char* name : {"Range/FuelBarrel", "Weapons/Grenade"}) {
        ActorWorld world;
        MakeBall("Untagged", Layer::GravyGunObject, {0, 0.5f, 8});
        GameObject& thing = Instantiate(*Resources().Load<GameObject>("Prefabs/" + std::string(name)), {0, 1, 8}, {});
        if (auto* barrel = thing.GetComponent<ExplosiveBarrelScript>()) barrel->isHit = true;
        world.RunSeconds(3.5);
        const auto* patch = FindComponent<Decal>();
        ASSERT_TRUE(patch) << name;
        EXPECT_NEAR(patch->transform.Position().y, 0, 0.05f) << name;
    }
}

TEST(ShootingRange, ATargetStandsUprightAgainWhateverInterruptsItsFall) {
    ActorWorld world;
    auto& target = *PutThing("Target", {0, 0, 0}).GetComponent<TargetScript>();
    world.RunFrames(2);
    const Quaternion upright = target.board->LocalRotation();
    target.isHit = true;
    world.RunSeconds(0.2);
    target.gameObject.SetActive(false);
    world.RunSeconds(1);
    target.gameObject.SetActive(true);
    ASSERT_TRUE(world.RunUntil([&] { return !target.isHit; }));
    EXPECT_LT(Quaternion::Angle(target.board->LocalRotation(), upright), 1);
}

TEST(LegacyEffects, LightsFollowTheirTimesAndThePlayer) {
    ActorWorld world;
    auto makeLamp = [] { return Ref<Light>(GameObject::Create("Lamp").AddComponent<Light>()); };
    const Ref<Light> blinking(makeLamp()), storm(makeLamp()), door(makeLamp());
    blinking->gameObject.AddComponent<BlinkingLight>();
    storm->gameObject.AddComponent<LightningScript>();
    auto& porch = GameObject::Create("Porch");
    porch.AddComponent<SphereCollider>().SetTrigger(true);
    porch.AddComponent<DoorLight>().lamp = door;
    GameObject& player = MakeBall("Player", Layer::Character, {0, 10, 0});

    int changes = 0, flashes = 0;
    for (int frame = 0; frame < 60 * 25; ++frame) {
        const bool wasOn = blinking->Enabled(), wasFlash = storm->Enabled();
        world.RunFrames(1);
        changes += blinking->Enabled() != wasOn;
        flashes += storm->Enabled() && !wasFlash;
    }
    EXPECT_NEAR(changes, 50, 2);
    EXPECT_GE(flashes, 2);

    EXPECT_FALSE(door->Enabled());
    player.GetTransform().SetPosition({});
    world.RunFrames(4);
    EXPECT_TRUE(door->Enabled());
    player.GetTransform().SetPosition({0, 10, 0});
    world.RunFrames(4);
    EXPECT_FALSE(door->Enabled());
}

}  // namespace
}  // namespace game
