#include <gtest/gtest.h>

#include "actors/SimpleWeapon.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "game/actors/ActorWorld.h"
#include "weapons/Bullet.h"
#include "weapons/Pool.h"

namespace game {
namespace {

// A gun with a pool of shots.
SimpleWeapon& AddGun(Vector3 position, int shots, int layer = Layer::EnemyShots) {
    GameObject& shot = GameObject::CreateTemplate("Shot");
    shot.SetLayer(layer);
    shot.AddComponent<SphereCollider>().SetRadius(0.05f);
    shot.AddComponent<Body>([](Body& body) {
        body.SetUsesGravity(false);
        body.SetContinuous(true);
    });
    GameObject& mark = shot.AddChild("Mark");
    mark.SetActive(false);
    auto& bullet = shot.AddComponent<Bullet>();
    bullet.speed = 40;
    bullet.impact = mark.GetTransform();
    GameObject& gun = GameObject::Create("Gun");
    gun.GetTransform().SetPosition(position);
    auto& pool = gun.AddComponent<Pool>([&](Pool& made) {
        made.orig = shot;
        made.capacity = shots;
    });
    auto& weapon = gun.AddComponent<SimpleWeapon>();
    weapon.pool = pool;
    return weapon;
}

TEST(Shots, HurtActorsAndReturnToTheirPool) {
    ActorWorld world;
    CombatActorBase& target = world.Spawn(GameObjectType::CameraMan, {0, 0, 6}, Enemies);
    target.gameObject.SetTag("Enemy");
    target.gameObject.SetLayer(Layer::Enemy);
    SimpleWeapon& gun = AddGun({0, 1, 0}, 2);
    const float healthy = target.health->currentHp;
    for (int i = 0; i < 3; ++i) {
        gun.FireAndSetDamage({0, 1, 6}, 7);
        world.RunFrames(2);
    }
    EXPECT_EQ(gun.pool->objects.size(), 1u) << "it grows by whole batches";
    world.RunSeconds(0.5);
    EXPECT_EQ(target.health->currentHp, healthy - 3 * 7);
    EXPECT_EQ(gun.pool->objects.size(), 4u);

    gun.FireSync({0, 1, -50}, 5);
    EXPECT_EQ(gun.pool->objects.size(), 4u) << "another weapon was meant";
    gun.FireSync({0, 30, -50}, 0);
    EXPECT_EQ(gun.pool->objects.size(), 3u);
    world.RunSeconds(5.1);
    EXPECT_EQ(gun.pool->objects.size(), 4u) << "a shot into the air is spent after five seconds";
}

// The shots of two gunmen who fire at each other meet half way, and must not stop each other.
TEST(Shots, PassEachOther) {
    constexpr int ours = Layer::AllyShots, theirs = Layer::EnemyShots;
    for (const auto& [layer, otherLayer] : {std::pair(ours, ours), {ours, theirs}, {theirs, theirs}}) {
        ActorWorld world;
        CombatActorBase& target = world.Spawn(GameObjectType::CameraMan, {0, 0, 6}, Enemies);
        SimpleWeapon &gun = AddGun({0, 1, 0}, 1, layer), &other = AddGun({0, 1, 4}, 1, otherLayer);
        const float healthy = target.health->currentHp;
        gun.FireAndSetDamage({0, 1, 6}, 7);
        other.Fire({0, 1, 0});
        world.RunSeconds(0.5);
        EXPECT_EQ(target.health->currentHp, healthy - 7) << layer << " and " << otherLayer;
    }
}

TEST(Shots, LeaveMarksThatGoSomeTimeAfterTheGun) {
    ActorWorld world;
    world.AddBox({0, 1, 6}, {4, 2, 1});
    SimpleWeapon& gun = AddGun({0, 1, 0}, 1);
    gun.Fire({0, 1, 6});
    world.RunSeconds(0.5);
    Destroy(gun.gameObject);
    world.RunSeconds(2);
    EXPECT_TRUE(GameObject::Find("Mark"));
    world.RunSeconds(10);
    EXPECT_FALSE(GameObject::Find("Mark"));
}

TEST(Shots, APoolThatCannotMakeAnyIsRefused) {
    ActorWorld world;
    world.ExpectExceptions(1);
    SimpleWeapon& gun = AddGun({0, 1, 0}, 0);
    EXPECT_THROW(gun.Fire({0, 1, 6}), std::runtime_error);
}

}  // namespace
}  // namespace game
