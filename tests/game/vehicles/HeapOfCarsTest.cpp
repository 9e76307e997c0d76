#include <algorithm>

#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"

namespace game {
namespace {

// Where hundreds lie in one spot, their wheels look for the ground no more, and yet notice when it goes.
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

// Who sets one car into another finds both beside each other, and not on the next roof.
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

}  // namespace
}  // namespace game
