#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/SphereCollider.h"
#include "game/vehicles/TestTrack.h"
#include "online/vehicles/TankSet.h"
#include "vehicles/TanksControlls.h"
#include "vehicles/tank/TanksController.h"

namespace game {
namespace {

// The tank of scenes in which every device plays for itself, on the wheels of a tank from the catalogue.
struct SceneTank : TestTrack {
    GameObject& object = Spawn(GameObjectType::T72);
    TarnwickOnline::TanksController& tank = MakeTank();
    TanksControlls& controls = GameObject::Create("Stick").AddComponent<TanksControlls>();

    TarnwickOnline::TanksController& MakeTank() {
        auto* own = object.GetComponent<TanksController>();
        auto& made = object.AddComponent<TarnwickOnline::TanksController>();
        made.leftTrack = own->leftTrack;
        made.rightTrack = own->rightTrack;
        made.centerOfMass = own->centerOfMass;
        made.motorForce = own->motorForce;
        made.maxBrakeTorque = own->maxBrakeTorque;
        DestroyNow(*own);
        object.GetComponent<Trundor::CarController>()->SetPlayerIn(true);
        return made;
    }
};

TEST(SceneTank, ItFollowsTheStickAndAMineBreaksOneOfItsTracksForGood) {
    SceneTank scene;
    scene.controls.HorizontalValue = 1;
    scene.RunSeconds(1);
    EXPECT_NEAR(scene.object.GetTransform().EulerAngles().y, 0, 1);
    EXPECT_EQ(scene.tank.leftTrack.wheelsCollider[1]->brakeTorque, scene.tank.maxBrakeTorque);
    scene.controls.HorizontalValue = 0;
    scene.controls.VerticalValue = 1;
    scene.RunSeconds(4);
    EXPECT_NEAR(scene.tank.currentSpeed, 20, 2) << "kilometres an hour";

    auto& breaker = scene.object.AddComponent<TarnwickOnline::TanksDamageController>();
    breaker.controller = scene.tank;
    GameObject& zone = GameObject::Create("Zone", &scene.object.GetTransform());
    zone.AddComponent<SphereCollider>().SetTrigger(true);
    zone.AddComponent<TarnwickOnline::TrackDamage>();
    scene.RunFrames(2);
    GameObject& mine = GameObject::Create("Mine");
    mine.SetTag("Mine");
    mine.GetTransform().SetPosition(scene.object.GetTransform().Position() + Vector3(0, 0, 1.5f));
    mine.AddComponent<SphereCollider>().SetTrigger(true);
    mine.AddComponent<TarnwickOnline::Mine>();
    const Ref<GameObject> placed(mine);
    EXPECT_TRUE(scene.RunUntil([&] { return !placed; }, 3));
    scene.RunSeconds(0.5);
    EXPECT_FALSE(scene.tank.leftTrack.enable);
    EXPECT_TRUE(scene.tank.rightTrack.enable);
    EXPECT_EQ(scene.tank.leftTrack.wheelsCollider[1]->motorTorque, 0);
}

TEST(SceneTank, ItsGunKeepsItsPauseAndItsMagazineAndItsShellsDoNotStay) {
    SceneTank scene;
    auto& gun = scene.object.AddComponent<TarnwickOnline::GunsController>();
    GameObject& shell = GameObject::CreateTemplate("Shell");
    shell.AddComponent<Body>().SetUsesGravity(false);
    shell.AddComponent<TarnwickOnline::Projectile>();
    gun.ShellPrefab = shell;
    gun.ejectPoint = GameObject::Create("Muzzle", &scene.object.GetTransform()).GetTransform();
    gun.maxBulletsPerMag = 2;
    auto& button = GameObject::Create("Fire").AddComponent<TarnwickOnline::TankShootButton>();
    scene.RunSeconds(0.5);
    const auto shells = [] { return FindComponents<TarnwickOnline::Projectile>().size(); };
    button.ButtonPressed();
    button.ButtonPressed();
    EXPECT_EQ(shells(), 1u);
    EXPECT_TRUE(scene.Logged(LogKind::Error, "Shoot skipped"));
    EXPECT_TRUE(scene.Logged(LogKind::Error, "projectile=Shell"));
    for (int i = 0; i < 3; ++i) {
        scene.RunSeconds(0.3);
        button.ButtonPressed();
    }
    EXPECT_EQ(gun.currentBullets, 0);
    EXPECT_EQ(shells(), 2u);
    scene.RunSeconds(26);
    EXPECT_EQ(shells(), 0u);
    Collision collision;
    collision.collider = GameObject::Create("Wall").AddComponent<BoxCollider>();
    GameObject::Create("Spent").AddComponent<TarnwickOnline::Projectile>().OnCollisionEnter(collision);
    EXPECT_TRUE(scene.Logged(LogKind::Error, "hit=Wall tag="));
}

TEST(SceneTank, ATurretTurnsToWhereTheCameraLooksWithinItsLimits) {
    TestTrack track;
    GameObject& object = GameObject::Create("Turret");
    auto& turret = object.AddComponent<TarnwickOnline::TurretController>();
    turret.baseTurret = GameObject::Create("Base", &object.GetTransform()).GetTransform();
    turret.cam = GameObject::Create("Eyes").GetTransform();
    turret.cam->SetEulerAngles({0, 90, 0});
    turret.turretActive = true;
    track.RunSeconds(1);
    EXPECT_NEAR(turret.baseTurret->LocalEulerAngles().y, 30, 1.5f);
    track.RunSeconds(4);
    EXPECT_NEAR(turret.baseTurret->LocalEulerAngles().y, 60, 0.1f);
}

TEST(SceneTank, KeysChooseOneVehicleAfterTheOther) {
    TestTrack track;
    for (int i = 0; i < 3; ++i) {
        GameObject& object = GameObject::Create("Car");
        object.SetTag("Vehicles");
        object.AddComponent<TarnwickOnline::VehicleController>();
    }
    auto& chooser = GameObject::Create("Switch").AddComponent<TarnwickOnline::VehiclesManager>();
    track.RunFrames(2);
    ASSERT_EQ(chooser.vehicles.size(), 3u);
    chooser.vehicleIndex = 0;
    Input().Press(Key::V);
    track.RunFrames(2);
    EXPECT_EQ(chooser.vehicleIndex, 2);
    int chosen = 0;
    for (const auto* car : FindComponents<TankKit::Car>()) chosen += car->controlVehicle;
    EXPECT_EQ(chosen, 1);
    EXPECT_TRUE(chooser.vehicles[2]->GetComponent<TankKit::Car>()->controlVehicle);
}

}  // namespace
}  // namespace game
