#include <algorithm>

#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"
#include "game/vehicles/TestTrack.h"

namespace game {
namespace {

// When hundreds of cars lie in one spot, their wheels no longer look for the ground. Yet the cars notice when it
// disappears.
TEST(HeapOfCars, SleepsAndFallsWithItsFloor) {
    BuilderScene scene;
    GameObject& floor = GameObject::Create("Floor");
    floor.GetTransform().SetPosition({0, 9.5f, 40});
    floor.AddComponent<BoxCollider>().SetSize({30, 1, 30});
    const Ref<GameObject> original(scene.Template(GameObjectType::WhiteCar));
    std::vector<Ref<Body>> cars;
    for (int i = 0; i < 200; ++i) {
        const Task<GameObject*> made =
            GameObjectManager::Instance()->SpawnNewObject(original, {0, 10.5f, 40}, Quaternion::Identity, false, false);
        cars.emplace_back(made.Result()->GetComponent<Body>());
    }
    scene.RunSeconds(6);
    int asleep = 0;
    for (const auto& car : cars) {
        EXPECT_GT(car->Position().y, 9.5f);
        asleep += car->IsSleeping() && car->IsInHeap();
    }
    EXPECT_GT(asleep, 100);
    Destroy(floor);
    scene.RunSeconds(3);
    for (const auto& car : cars) EXPECT_LT(car->Position().y, 5);
}

// Cars that are placed into one another end up beside each other, and not on a roof.
TEST(HeapOfCars, PartsAtAWalk) {
    for (const int count : {2, 5}) {
        SCOPED_TRACE(count);
        BuilderScene scene;
        const Ref<GameObject> original(scene.Template(GameObjectType::WhiteCar));
        std::vector<Ref<Body>> cars;
        for (int i = 0; i < count; ++i) {
            const Vector3 place(float(i % 2) * 0.9f, 0.5f, 40 + float(i / 2) * 1.3f);
            const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
                original, place, Quaternion::Euler(0, 70.0f * float(i), 0), false, false);
            cars.emplace_back(made.Result()->GetComponent<Body>());
        }
        float highest = 0;
        for (int i = 0; i < 50; ++i) {
            scene.RunSeconds(0.1);
            for (const auto& car : cars) highest = std::max(highest, car->Position().y);
        }
        EXPECT_LT(highest, 4);  // metres
        for (const auto& car : cars) EXPECT_GT(car->Position().y, -1);
    }
}

// The driver keeps the pedal down after the crash. He may climb on the car only by tipping it over.
TEST(HeapOfCars, WhoRamsACarNeitherGetsThroughItNorThrowsItUp) {
    for (const float speed : {13.0f, 18.0f})
        for (const float aside : {-0.8f, -0.4f, 0.0f, 0.4f, 0.8f}) {
            TestTrack track;
            const Transform& truck = TestTrack::Spawn(GameObjectType::CarTruck, {aside, 0.1f, 0}).GetTransform();
            Transform& parked = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.1f, 14}).GetTransform();
            parked.SetRotation(Quaternion::Euler(0, 90, 0));
            auto& car = *truck.GetComponent<Trundor::CarController>();
            auto& driver = TestTrack::GetIn(car);
            track.RunSeconds(0.5);
            car.RB->SetVelocity({0, 0, speed});
            driver.Acceleration = 1;
            for (int i = 0; i < 420; ++i) {
                track.RunFrames(1);
                const Vector3 way = truck.Position() - parked.Position();
                const bool isThrough = way.WithY(0).Length() < 1 && std::abs(way.y) < 0.3f && parked.Up().y > 0.5f;
                ASSERT_FALSE(isThrough) << speed << " m/s, " << aside;
                ASSERT_LT(std::max(truck.Position().y, parked.Position().y), 2) << speed << " m/s, " << aside;
            }
        }
}

}  // namespace
}  // namespace game
