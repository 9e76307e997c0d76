// Tests the set of vehicles that every device simulates for itself.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "online/vehicles/kit/BikeController.h"
#include "online/vehicles/kit/CameraController.h"
#include "online/vehicles/kit/GameController.h"
#include "online/vehicles/kit/UserInput.h"
#include "support/TestWorld.h"

namespace game {
namespace {

void PressOnce(TestWorld& world, Key key) {
    Input().Press(key);
    world.RunFrames(1);
    Input().Release(key);
    world.RunFrames(1);
}

TEST(SceneKit, KeysChangeTheCarAndTheSpeedOfTime) {
    TestWorld world;
    const auto addCar = [](const char* name, float x) -> TrundorCOnline::CarController& {
        GameObject& object = GameObject::Create(name);
        object.GetTransform().SetPosition({x, 0, 0});
        object.AddComponent<BoxCollider>();
        object.AddComponent<Body>().SetUsesGravity(false);
        return object.AddComponent<TrundorCOnline::CarController>();
    };
    auto &first = addCar("First", 0), &second = addCar("Second", 30);
    auto& vehicles = GameObject::Create("Vehicles").AddComponent<TrundorCOnline::GameController>();
    world.RunFrames(2);
    vehicles.SetCar(first);
    world.RunSeconds(1);
    ASSERT_TRUE(vehicles.Player1);
    EXPECT_EQ(first.CarControl.Get(), vehicles.Player1->GetComponentInChildren<TrundorCOnline::UserInput>());
    PressOnce(world, Key::N);
    EXPECT_EQ(vehicles.PlayerCar1, &second);
    EXPECT_EQ(vehicles.Player1->Car, &second);

    // The camera stays in front of a wall behind the car.
    auto* camera = vehicles.Player1->GetComponentInChildren<TrundorCOnline::CameraController>();
    camera->ObstacleMask = 1;
    world.RunSeconds(1);
    const float free = Vector3::Distance(camera->MainCamera->transform.Position(), second.transform.Position());
    GameObject& wall = GameObject::Create("Wall");
    wall.GetTransform().SetPosition({30, 0, -3});
    wall.AddComponent<BoxCollider>().SetSize({20, 20, 0.2f});
    world.RunSeconds(0.5);
    EXPECT_GT(free, 4);
    EXPECT_GT(camera->MainCamera->transform.Position().z, -3);

    // It turns behind the car.
    second.transform.SetRotation(Quaternion::Euler(0, 90, 0));
    second.RB->SetVelocity({10, 0, 0});
    world.RunSeconds(2);
    EXPECT_NEAR(camera->HorizontalRotation->EulerAngles().y, 90, 5);

    for (int i = 0; i < 12; ++i) PressOnce(world, Key::Equals);
    EXPECT_FLOAT_EQ(Time().Scale(), 2);
    for (int i = 0; i < 25; ++i) PressOnce(world, Key::Minus);
    EXPECT_FLOAT_EQ(Time().Scale(), 0.1f);
}

}  // namespace
}  // namespace game
