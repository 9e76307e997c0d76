#include "game/vehicles/TestTrack.h"

#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/physics/CharacterController.h"
#include "vehicles/BikeController.h"
#include "vehicles/damage/DamageableObject.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Wheel.h"

namespace game {
namespace {

// Players expect the same of every car: it reaches its speed, holds the road, stops and turns.
TEST(Driving, EveryCarOfTheCatalogueHoldsTheRoad) {
    auto cars = TestTrack::FindAll("vehicle");
    std::erase_if(cars, [](const auto& car) { return car.second.kind == "tracks"; });
    EXPECT_GE(cars.size(), 20u);
    for (const auto& [type, handling] : cars) {
        SCOPED_TRACE(NameOf(type));
        const DriveFigures figures = DriveFigures::Measure(type);
        EXPECT_NEAR(figures.topSpeed, handling.topSpeed, handling.topSpeed * 0.15f);
        EXPECT_LT(figures.halfTime, 8);
        const float braking = figures.topSpeed * figures.topSpeed / 2 / figures.stopping;
        EXPECT_NEAR(braking, handling.brakes, handling.brakes * 0.35f) << "metres a second squared";
        EXPECT_GT(figures.reverse, 2);
        EXPECT_GT(figures.circle, 2);
        EXPECT_LT(figures.circle, 14);
        EXPECT_GT(figures.uprightest, figures.leans ? 0.5f : 0.9f);
        EXPECT_LT(figures.drift, 8);
    }
}

TEST(Driving, IsTheSameAtEveryFrameRate) {
    const DriveFigures usual = DriveFigures::Measure(GameObjectType::WhiteCar);
    for (const int rate : {30, 144}) {
        const DriveFigures figures = DriveFigures::Measure(GameObjectType::WhiteCar, rate);
        EXPECT_NEAR(figures.topSpeed, usual.topSpeed, 0.5f) << rate;
        EXPECT_NEAR(figures.halfTime, usual.halfTime, 0.15f) << rate;
        EXPECT_NEAR(figures.stopping, usual.stopping, 2) << rate;
        EXPECT_NEAR(figures.circle, usual.circle, 0.5f) << rate;
    }
}

TEST(Driving, TheHandBrakeTurnsTheCarAndItCatchesItself) {
    for (const float scale : {1.0f, 0.1f}) {  // also in slow motion
        SCOPED_TRACE(scale);
        TestTrack track;
        Time().SetScale(scale);
        Time().SetPhysicsStep(0.02f * scale);
        GameObject& object = TestTrack::Spawn(GameObjectType::Sportcar);
        auto& car = *object.GetComponent<Trundor::CarController>();
        auto& driver = TestTrack::GetIn(car);
        driver.Acceleration = 1;
        track.RunSeconds(9);
        driver.Horizontal = 1;
        driver.HandBrake = true;
        track.RunSeconds(1);
        driver.HandBrake = false;
        track.RunSeconds(0.5);
        EXPECT_LT(car.VelocityAngle, -25) << "it slides with its tail out";
        driver.Horizontal = 0;
        track.RunSeconds(3);
        EXPECT_NEAR(car.VelocityAngle, 0, 3);
        EXPECT_GT(car.CurrentSpeed, 8);
    }
}

TEST(Driving, TheBrakePedalStopsAndThenReversesWithThePedalsSwapped) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    driver.BrakeReverse = 1;
    track.RunSeconds(3);
    EXPECT_EQ(car.CurrentGear(), -1);
    EXPECT_EQ(car.VehicleDirection(), -1);
    driver.BrakeReverse = 0;
    driver.Acceleration = 1;
    track.RunSeconds(0.2);
    EXPECT_EQ(car.CurrentBrake, 1) << "the throttle brakes while it rolls back";
    track.RunSeconds(2.5);
    EXPECT_EQ(car.VehicleDirection(), 1);
    car.BlockControl = true;
    track.RunSeconds(0.1);
    EXPECT_EQ(car.CurrentAcceleration, 0);
}

TEST(Driving, ACarClimbsAKerbAndAFallenOneIsPutUpright) {
    TestTrack track;
    track.AddBox({0, 0.08f, 20}, {30, 0.16f, 20});
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    driver.Acceleration = 1;
    ASSERT_TRUE(track.RunUntil([&] { return object.GetTransform().Position().z > 15; }, 8));
    EXPECT_GT(object.GetTransform().Up().y, 0.98f);

    driver.Acceleration = 0;
    driver.HandBrake = true;
    object.GetTransform().SetRotation(Quaternion::Euler({0, 40, 180}));
    car.ResetVehicle();
    EXPECT_NEAR(object.GetTransform().EulerAngles().y, 40, 1);
    track.RunSeconds(3);
    EXPECT_GT(object.GetTransform().Up().y, 0.99f);
    EXPECT_TRUE(car.VehicleIsGrounded());
}

TEST(Driving, ACarIsPutUprightBelowACeilingAndWithItsLoad) {
    TestTrack track;
    track.AddBox({0, 3.2f, 0}, {12, 0.4f, 12});
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& truck = *TestTrack::Spawn(GameObjectType::CarTruck, {20, 0.1f, 0}).GetComponent<Trundor::CarController>();
    const Transform& load = TestTrack::Spawn(GameObjectType::Fridge, {20, 2.5f, -1.2f}).GetTransform();
    track.RunSeconds(2);
    const float loaded = load.Position().y;
    car.transform.SetRotation(Quaternion::Euler(0, 0, 90));
    car.transform.SetPosition({0, 1, 0});
    car.ResetVehicle();
    truck.ResetVehicle();
    track.RunSeconds(3);
    for (const Transform* vehicle : {&car.transform, &truck.transform}) {
        EXPECT_GT(vehicle->Up().y, 0.99f);
        EXPECT_LT(vehicle->Position().y, 0.1f);
    }
    EXPECT_NEAR(load.Position().y, loaded, 0.1f);
}

TEST(Driving, ACarThatWasLeftWhileItBackedShowsNoReversingLights) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    driver.BrakeReverse = 1;
    track.RunSeconds(2);
    const auto& lamp = *object.GetComponent<Trundor::CarLighting>()->ReverseLights.front();
    ASSERT_TRUE(lamp.LightIsOn);
    Destroy(driver);
    car.SetPlayerIn(false);
    track.RunSeconds(3);
    EXPECT_FALSE(lamp.LightIsOn);
}

TEST(Driving, ACarWithADeadEngineBrakesSteadily) {
    TestTrack track;
    auto& car = *TestTrack::Spawn(GameObjectType::WhiteCar).GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    track.RunSeconds(0.5);
    car.EngineDamageableObject->Kill();
    car.RB->SetVelocity({0, 0, 10});
    driver.BrakeReverse = 1;
    track.RunFrames(4);
    for (int i = 0; i < 120; ++i) {
        track.RunFrames(1);
        ASSERT_TRUE(car.GetComponent<Trundor::CarLighting>()->BrakeLights.front()->LightIsOn) << "after frame " << i;
    }
    EXPECT_LT(car.CurrentSpeed, 0.1f);
}

TEST(Driving, WithoutGasACarRollsToAStop) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    auto& car = *object.GetComponent<Trundor::CarController>();
    TestTrack::GetIn(car);
    track.RunSeconds(0.5);
    car.RB->SetVelocity({0, 0, 30 / 3.6f});
    track.RunSeconds(15);
    EXPECT_LT(car.CurrentSpeed, 0.1f);
    EXPECT_NEAR(object.GetTransform().Position().z, 33, 5);
}

TEST(Driving, ACarThatWasJustSetDownClimbsAHill) {
    TestTrack track;
    const Quaternion steep = Quaternion::Euler(-20, 0, 0);
    GameObject& hill = track.AddBox(Vector3(0, 0, 12) + steep * Vector3(0, -0.3f, 40), {12, 0.6f, 80});
    hill.GetTransform().SetRotation(steep);
    GameObject& object = TestTrack::Spawn(GameObjectType::SchoolBus);
    TestTrack::GetIn(*object.GetComponent<Trundor::CarController>()).Acceleration = 1;
    track.RunSeconds(8);
    EXPECT_GT(object.GetTransform().Position().y, 4);
}

TEST(Driving, ATrackedVehicleStaysOnTheGroundInAHeapOfCrates) {
    for (const float speed : {6.0f, 11.0f, 16.0f}) {
        TestTrack track;
        for (int i = 0; i < 60; ++i) {
            const Vector3 place{float(i % 6) * 1.05f - 2.6f, 0.51f + 1.02f * float(i / 6 % 3),
                                16 + 1.05f * float(i / 18)};
            GameObject& crate = track.AddBox(place, Vector3::One);
            crate.SetLayer(Layer::GravyGunObject);
            crate.AddComponent<Body>().SetMass(12);
        }
        GameObject& object = TestTrack::Spawn(GameObjectType::PlatformTrack1);
        auto& car = *object.GetComponent<Trundor::CarController>();
        TestTrack::GetIn(car).Acceleration = 1;
        track.RunSeconds(0.5);
        car.RB->SetVelocity({0, 0, speed});
        float highest = 0;
        for (int i = 0; i < 300; ++i) {
            track.RunFrames(1);
            highest = std::max(highest, object.GetTransform().Position().y);
        }
        EXPECT_LT(highest, 7) << speed << ": the heap is 3 m high";
    }
}

TEST(Driving, ACarStaysOnAPlatformThatLiftsIt) {
    TestTrack track;
    GameObject& platform = track.AddBox({0, 0.5f, 0}, {20, 1, 20});
    auto& body = platform.AddComponent<Body>();
    body.SetKinematic(true);
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 1.1f, 0});
    track.RunSeconds(2);
    for (int i = 0; i < 100; ++i) {
        body.MoveTo(body.Position() + Vector3::Up * 0.08f);  // 4 metres a second
        track.Step(0.02);
    }
    EXPECT_GT(object.GetTransform().Position().y, platform.GetTransform().Position().y);
}

// The copy of a friend in a room stays where his own device last saw him.
TEST(Driving, AFriendHoldsATruckWhenHeJumpsBeforeItAndNotFromItsBed) {
    for (const Vector3 place : {Vector3(0, 0.95f, -0.5f), Vector3(0, 0.7f, 6)}) {
        TestTrack track;
        auto& truck = *TestTrack::Spawn(GameObjectType::CarTruck).GetComponent<Trundor::CarController>();
        track.RunSeconds(1);
        GameObject& copy = GameObject::Create("Friend");
        copy.SetLayer(Layer::Local);
        copy.GetTransform().SetPosition(truck.transform.Position() + place);
        copy.AddComponent<CharacterController>([](CharacterController& legs) { legs.SetCenter(Vector3::Up); });
        TestTrack::GetIn(truck).Acceleration = 1;
        track.RunSeconds(5);
        EXPECT_EQ(truck.transform.Position().z > 15, place.z < 0) << truck.transform.Position().z;
    }
}

// A car knocks over what it drives into, but not what stands in the middle of its deck.
TEST(Driving, AThreeWheelerKeepsItsLoad) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::PlatformThreeWheel);
    track.RunSeconds(1);
    const Transform& barrel = TestTrack::Spawn(GameObjectType::Barrel, {0, 0.72f, 0}).GetTransform();
    track.RunSeconds(1);
    const float height = barrel.Position().y;
    TestTrack::GetIn(*object.GetComponent<Trundor::CarController>()).Acceleration = 1;
    for (int i = 0; i < 120; ++i) {
        track.RunFrames(1);
        ASSERT_NEAR(barrel.Position().y, height, 0.1f) << "after " << i << " frames";
    }
    EXPECT_GT(object.GetTransform().Position().z, 5);
}

// Nobody can push a parked car away. One that was driven rolls freely.
TEST(Driving, ACarIsTwiceAsHeavyUntilSomebodyDrivesIt) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    const float parked = object.GetComponent<Body>()->Mass();
    TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
    EXPECT_EQ(object.GetComponent<Body>()->Mass(), parked / 2);
}

// The key L and the brake pedal must have lamps to switch on.
TEST(Driving, EveryEngineComesWithHeadlampsAndBrakeLights) {
    const auto cars = TestTrack::FindAll("vehicle");
    EXPECT_GE(cars.size(), 25u);
    for (const auto& [type, handling] : cars) {
        if (!handling.HasEngine()) continue;
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        GameObject& object = TestTrack::Spawn(type);
        track.RunSeconds(0.5);
        auto* lights = object.GetComponent<Trundor::CarLighting>();
        ASSERT_TRUE(lights);
        lights->SwitchMainLights();
        EXPECT_TRUE(std::ranges::any_of(lights->MainLights, [](const auto& lamp) {
            return lamp->LightIsOn && lamp->LightGO && lamp->LightGO->ActiveInHierarchy();
        })) << "the road stays dark";
        EXPECT_FALSE(lights->BrakeLights.empty());
        const auto shine = [&] { return std::ranges::count_if(lights->BrakeLights, &Trundor::LightObject::LightIsOn); };
        const auto all = std::ssize(lights->BrakeLights);
        auto& driver = TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
        driver.Acceleration = 1;
        track.RunSeconds(2);
        EXPECT_EQ(shine(), 0) << "it drives";
        driver.Acceleration = 0;
        driver.BrakeReverse = 1;
        track.RunFrames(4);
        EXPECT_EQ(shine(), all) << "it brakes";
        track.RunSeconds(6);
        EXPECT_EQ(shine(), 0) << "it backs";
        driver.BrakeReverse = 0;
        driver.Acceleration = 1;
        track.RunFrames(4);
        EXPECT_EQ(shine(), all) << "it brakes while it backs";
    }
}

TEST(Driving, TheRiderOfABikeMovesItsWeightAndItsForksSpring) {
    int bikes = 0, forks = 0;
    for (const auto& [type, handling] : TestTrack::FindAll("vehicle")) {
        SCOPED_TRACE(NameOf(type));
        TestTrack track;
        GameObject& object = TestTrack::Spawn(type, {0, 0.5f, 0});
        auto* bike = object.GetComponent<Trundor::BikeController>();
        if (!bike) continue;
        ++bikes;
        auto& driver = TestTrack::GetIn(*bike);
        const bool hasForks = object.GetTransform().Find("FrontFork");
        float lowest = INFINITY, highest = -INFINITY;
        for (int i = 0; i < 120; ++i) {
            track.RunFrames(1);
            if (!hasForks) continue;
            lowest = std::min(lowest, bike->FrontFork->LocalPosition().y);
            highest = std::max(highest, bike->FrontFork->LocalPosition().y);
        }
        forks += hasForks && bike->RearFork;
        if (hasForks) {
            EXPECT_GT(highest - lowest, 0.01f);
        }
        const float middle = bike->RB->CenterOfMass().z;
        driver.Pitch = 1;
        track.RunFrames(4);
        EXPECT_GT(bike->RB->CenterOfMass().z, middle + 0.1f);
        driver.Pitch = -1;
        track.RunFrames(4);
        EXPECT_LT(bike->RB->CenterOfMass().z, middle - 0.1f);
        driver.Pitch = 0;
        driver.Acceleration = 1;
        track.RunSeconds(2);
        driver.Pitch = -1;
        track.RunSeconds(2);
        EXPECT_GT(object.GetTransform().Up().y, 0.6f) << "it turns over";
    }
    EXPECT_GE(bikes, 5);
    EXPECT_GE(forks, 4);
}

TEST(Driving, TheRiderOfABikeTurnsItInTheAir) {
    for (const float lean : {1.0f, -1.0f}) {
        TestTrack track;
        GameObject& object = TestTrack::Spawn(GameObjectType::Motorbike, {0, 60, 0});
        auto& bike = *object.GetComponent<Trundor::BikeController>();
        auto& rider = TestTrack::GetIn(bike);
        rider.Pitch = lean;
        track.RunSeconds(1);
        const float turning = bike.RB->AngularVelocity().x * lean;
        EXPECT_GT(turning, 0.5f);
        EXPECT_LT(object.GetTransform().Forward().y * lean, -0.3f);
        DestroyNow(rider.gameObject);
        bike.SetPlayerIn(false);
        track.RunSeconds(1);
        EXPECT_LT(bike.RB->AngularVelocity().x * lean, turning) << "it turns faster though nobody rides it";
    }
}

TEST(Driving, ABikeTurnsInTheAirAsMuchInSlowMotion) {
    float turning[2];
    for (const bool slow : {false, true}) {
        TestTrack track;
        auto& bike = *TestTrack::Spawn(GameObjectType::Motorbike, {0, 60, 0}).GetComponent<Trundor::BikeController>();
        auto& rider = TestTrack::GetIn(bike);
        rider.Pitch = rider.Horizontal = 1;
        const float speed = slow ? 0.1f : 1;
        Time().SetScale(speed);
        Time().SetPhysicsStep(0.02f * speed);
        track.RunSeconds(0.5);
        turning[slow] = bike.RB->AngularVelocity().Length();
    }
    EXPECT_NEAR(turning[true], turning[false], 0.1f);
}

}  // namespace
}  // namespace game
