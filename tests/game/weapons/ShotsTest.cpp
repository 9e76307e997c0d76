// Tests shots from pools, and the guns of turrets, craft and ridden actors.
#include <gtest/gtest.h>

#include "actors/SimpleWeapon.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "game/actors/ActorWorld.h"
#include "weapons/Pool.h"
#include "weapons/SniperScopeController.h"
#include "weapons/WaterProjectile.h"
#include "weapons/WeaponsController.h"

namespace game {
namespace {

TEST(WaterProjectile, PassesItsThrowerAndTellsOnlyOfItsOwnSplash) {
    ActorWorld world;
    world.AddBox({0, 2, 12}, {10, 4, 1});
    CombatActorBase& thrower = world.Spawn(Person, {0, 0, 0}, Enemies);
    Navigation().BuildNow();
    world.AddBox({0, 0.7f, 10}, {6, 0.2f, 6}).SetLayer(Layer::GravyGunObject);  // a stage that players have built
    GameObject& original = GameObject::CreateTemplate("Ball");
    original.SetActive(false);
    original.AddComponent<Body>().SetUsesGravity(false);
    auto& solid = original.AddComponent<SphereCollider>();
    solid.SetRadius(0.15f);
    solid.SetTrigger(true);
    auto& ball = original.AddComponent<WaterProjectile>();
    ball._colliders = {solid};
    ball.layerMask = Layer::Mask(Layer::Default, Layer::Enemy);
    ball.puddleFx = Ref<Transform>(original.AddChild("Splash").GetTransform());
    auto& pool = GameObject::Create("Balls", &thrower.transform).AddComponent<Pool>([&](Pool& made) {
        made.orig = original;
        made.capacity = 1;
    });
    int first = 0, second = 0;
    const auto launch = [&](Vector3 way, int& splashes) {
        GameObject& shot = pool.GetFromPool();
        shot.GetComponent<WaterProjectile>()->SetCallback([&splashes](Vector3 place) {
            ++splashes;
            EXPECT_NEAR(place.z, 11.3f, 0.5f);
        });
        shot.GetTransform().SetParent(nullptr);
        shot.GetTransform().SetPose({0, 1, 0}, Quaternion::LookRotation(way));
        shot.SetActive(true);
    };
    launch({0, 0.5f, -1}, first);  // into the sky: the shot returns to the pool by itself
    world.RunSeconds(5.5);
    ASSERT_EQ(pool.objects.size(), 1u);
    launch({0, 0, 1}, second);
    world.RunSeconds(2);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(pool.objects.size(), 1u);
    EXPECT_NEAR(pool.objects.front()->GetComponent<WaterProjectile>()->puddleFx->Position().y, 0.8f, 0.05f);
}

TEST(WeaponsController, FiresItsGunsInTurnWhereTheCrosshairPoints) {
    ActorWorld world;
    GameObject& turret = world.AddBox({0, 1, 0}, {1, 1, 1});
    auto& guns = turret.AddComponent<WeaponsController>();
    auto& shots = GameObject::Create("Shots").AddComponent<Pool>(
        [](Pool& made) { made.orig = Resources().Load<GameObject>("Prefabs/Weapons/ActorShot"); });
    for (int i = 0; i < 3; ++i) {
        auto& gun = GameObject::Create("Gun", &turret.GetTransform()).AddComponent<SimpleWeapon>();
        gun.firePoint = gun.transform;
        gun.ratio = 0.5f;
        gun.pool = shots;
        guns.weapons.emplace_back(gun);
    }
    auto& camera = GameObject::Create("Eyes").AddComponent<Camera>();
    camera.transform.SetPosition({0, 2, -4});
    Transform& crosshair = GameObject::Create("Crosshair").GetTransform();
    crosshair.SetPosition(camera.WorldToScreenPoint({0, 2, 10}));
    // A friend between the camera and the guns isn't shot at.
    world.AddBox({0, 2, -2}, {0.5f, 0.5f, 0.5f}).SetLayer(Layer::Local);
    Vector3 target;
    EXPECT_TRUE(guns.TryGetFireTarget(&camera, &crosshair, &turret.GetTransform(), 0, target));
    // There is nothing else to hit, so the gun fires straight ahead.
    EXPECT_LT(Vector3::Distance(target, {0, 1, 10}), 0.01f);
    world.AddBox({0, 2, 8}, {4, 4, 1});
    for (const int turn : {0, 1, 2, 0}) {
        EXPECT_EQ(guns.GetNextWeaponIndex(), turn);
        guns.Fire(&camera, &crosshair, &turret.GetTransform());
        EXPECT_TRUE(guns.waitFire);
        world.RunSeconds(0.6);
        EXPECT_FALSE(guns.waitFire);
    }
    // The crosshair is on the turret itself, at which it never fires.
    crosshair.SetPosition(camera.WorldToScreenPoint({0, 1.2f, 0}));
    guns.Fire(&camera, &crosshair, &turret.GetTransform());
    EXPECT_EQ(guns.GetNextWeaponIndex(), 1);
    EXPECT_FALSE(guns.waitFire);
}

TEST(SniperScope, ComesToTheEyeInHalfASecond) {
    TestWorld world;
    GameObject& gun = GameObject::Create("Gun");
    Transform &rifle = GameObject::Create("Rifle", &gun.GetTransform()).GetTransform(),
              &eye = GameObject::Create("Eye", &gun.GetTransform()).GetTransform();
    eye.SetLocalPosition({0, 0.2f, 0});
    auto& scope = gun.AddComponent<SniperScopeController>([&](SniperScopeController& made) {
        made.weaponTransform = rifle;
        made.scopePivot = eye;
    });
    for (const auto& [held, height] : {std::pair(0.25f, 0.1f), {0.5f, 0.2f}, {3.0f, 0.2f}}) {
        scope.SwitchActive(true, held);
        EXPECT_FLOAT_EQ(rifle.LocalPosition().y, height);
    }
    scope.SwitchActive(false, 1);
    EXPECT_EQ(rifle.LocalPosition(), Vector3::Zero);
}

}  // namespace
}  // namespace game
