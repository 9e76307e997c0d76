#include <gtest/gtest.h>

#include "actors/EvilVehicleBrain.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Scenes.h"
#include "game/vehicles/TestTrack.h"
#include "game/world/OpenMap.h"
#include "scene/DefaultObjectSpawner.h"
#include "vehicles/ai/DriftAIControl.h"
#include "vehicles/ai/PursuitAIControl.h"
#include "vehicles/ai/RaceAIControl.h"
#include "vehicles/damage/DamageableObject.h"

namespace game {
namespace {

using Trundor::AIPath;
using Trundor::PositioningAIControl;

class City : public TestWorld {
public:
    City() {
        SetUpCollisionLayers();
        GetScenes().LoadNow("BigCity");
        RunFrames(2);
    }
};

TEST(Traffic, GoesRoundTheCityWithoutGettingStuck) {
    City city;
    const auto drivers = FindComponents<PositioningAIControl>();
    EXPECT_GE(drivers.size(), 12u);
    for (int i = 0; i < 2; ++i) {
        std::vector<float> before;
        for (const auto* driver : drivers) before.push_back(driver->ProgressDistance);
        city.RunSeconds(20);
        for (size_t each = 0; each < drivers.size(); ++each) {
            const PositioningAIControl& driver = *drivers[each];
            EXPECT_GT(driver.ProgressDistance - before[each], 30)
                << driver.Name() << " on " << driver.AIPath->Name() << " after " << i * 20 << " s";
            EXPECT_LT(Vector3::Distance(driver.transform.Position(), driver.ProgressPoint.Position), 8);
            EXPECT_GT(driver.transform.Up().y, 0.9f);
        }
    }
}

TEST(Traffic, PassesTheParkedVehiclesOfItsMap) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("BigCity2");
    world.RunRealSeconds(10);
    for (const auto* spot : FindComponents<DefaultObjectSpawner>()) {
        ASSERT_TRUE(spot->spawnedObject) << spot->Name();
        const Vector3 way = spot->spawnedObject->GetTransform().Position() - spot->transform.Position();
        EXPECT_LT(way.WithY(0).Length(), 0.5f) << spot->Name();
    }
}

// A track with a way of straight lines, and computer drivers on it.
class Course : public TestTrack {
public:
    AIPath& AddPath(const std::vector<Vector3>& points, bool loops, float speed = 12, float zone = 0) {
        return GameObject::Create("Path").AddComponent<AIPath>([&](AIPath& path) {
            path.LoopedPath = loops;
            for (const Vector3 point : points) {
                Transform& mark = GameObject::Create("Point", &path.transform).GetTransform();
                mark.SetPosition(point);
                path.Waypoints.push_back({Ref<Transform>(mark), zone, zone, speed});
            }
            path.AIConfigAsset = std::make_shared<Trundor::GameBalance::BaseAIConfigAsset>();
        });
    }
    template <class Driver> Driver& AddDriver(Vector3 place) {
        return Spawn(GameObjectType::WhiteCar, place).AddComponent<Driver>();
    }
};

TEST(AIPath, MeasuresItsWayAndLeadsRoundALoop) {
    Course course;
    AIPath& loop = course.AddPath({{0, 0, 0}, {0, 0, 10}, {10, 0, 10}, {10, 0, 0}}, true, 200);
    EXPECT_FLOAT_EQ(loop.Length, 40);
    for (const float dist : {0.0f, 40.0f, 120.0f, -40.0f})
        EXPECT_LT(loop.GetRoutePoint(dist).Position.Length(), 1e-3f) << dist;
    EXPECT_LT(Vector3::Distance(loop.GetRoutePoint(20).Position, {10, 0, 10}), 1e-3f);
    EXPECT_FLOAT_EQ(loop.GetRoutePoint(5).SpeedLimit, 150) << "no faster than the path allows";
    const AIPath& open = course.AddPath({{0, 0, 0}, {0, 0, 10}, {0, 0, 30}}, false);
    EXPECT_LT(Vector3::Distance(open.GetRoutePoint(99).Position, {0, 0, 30}), 1e-3f);
    EXPECT_EQ(open.GetRoutePoint(99).Direction, Vector3::Zero);
}

TEST(ComputerDrivers, PassWhatStandsInTheirWayAndStopAtItsEnd) {
    for (const bool isParkedCar : {false, true}) {
        SCOPED_TRACE(isParkedCar);
        Course course;
        course.AddPath({{0, 0, 0}, {0, 0, 60}, {0, 0, 120}, {0, 0, 180}}, false, 10, 5);
        if (isParkedCar)
            TestTrack::Spawn(GameObjectType::WhiteCar, {1.3f, 0.1f, 80});
        else
            course.AddBox({1.3f, 1, 80}, {2, 2, 2}).SetLayer(Layer::Obstacle);
        auto& driver = course.AddDriver<Trundor::RaceAIControl>({0, 0.1f, 5});
        course.RunFrames(2);
        constexpr double withoutBackingUp = 25;  // seconds
        ASSERT_TRUE(course.RunUntil([&] { return driver.Finished(); }, withoutBackingUp));
        course.RunSeconds(4);
        EXPECT_TRUE(driver.HandBrake);
        EXPECT_LT(driver.Car->CurrentSpeed, 0.5f);
    }
}

TEST(ComputerDrivers, BackUpFromAWall) {
    Course course;
    course.AddPath({{0, 0, 0}, {0, 0, 200}, {100, 0, 200}}, true);
    course.AddBox({0, 1, 14}, {80, 2, 1});
    auto& driver = course.AddDriver<Trundor::DriftAIControl>({0, 0.1f, 0});
    const float front = 14 - 0.5f - driver.gameObject.GetComponent<Trundor::CarController>()->Bounds.extents.z;
    ASSERT_TRUE(course.RunUntil([&] { return driver.transform.Position().z > front - 0.5f; }, 10));
    EXPECT_TRUE(course.RunUntil([&] { return driver.transform.Position().z < front - 1.5f; }, 8));
}

// Stuck cars are lifted out of what holds them, but that doesn't help these.
TEST(ComputerDrivers, LiftNoCarThatCannotDriveOrObeysOthers) {
    using Trundor::CarController;
    const std::pair<const char*, void (*)(CarController&)> ends[] = {
        {"frozen", [](CarController& car) { car.GetComponent<InteractableGravyObject>()->Freeze(true); }},
        {"broken down", [](CarController& car) { car.EngineDamageableObject->Kill(); }},
        {"a player's", [](CarController& car) { TestTrack::GetIn(car); }},
        {"evil", [](CarController& car) { car.GetComponent<EvilVehicleBrain>()->MakeEvil(); }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Course course;
        GameObject& prey = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.1f, 25});
        auto& driver = course.AddDriver<Trundor::PursuitAIControl>({0, 0.1f, 0});
        driver.TargetRB = Ref<Body>(prey.GetComponent<Body>());
        course.RunSeconds(1);
        end(*driver.GetComponent<CarController>());
        const float height = driver.transform.Position().y;
        EXPECT_FALSE(course.RunUntil([&] { return driver.transform.Position().y > height + 0.5f; }, 20));
    }
}

// A computer driver hears prey that is near. Farther away he has to see it.
TEST(ComputerDrivers, HuntWhatTheyHaveSeen) {
    for (const auto& [away, wall, hunts] :
         {std::tuple(25.0f, true, true), {100.0f, true, false}, {100.0f, false, true}}) {
        SCOPED_TRACE(away);
        Course course;
        GameObject& prey = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.1f, away});
        if (wall) course.AddBox({0, 3, 12}, {60, 6, 1});
        auto& hunter = course.AddDriver<Trundor::PursuitAIControl>({0, 0.1f, 0});
        hunter.TargetRB = Ref<Body>(prey.GetComponent<Body>());
        course.RunSeconds(6);
        EXPECT_EQ(hunter.InPursuit, hunts);
        EXPECT_EQ(hunter.Car->CurrentSpeed > 0.5f || hunter.transform.Position().z > 3, hunts);
    }
}

}  // namespace
}  // namespace game
