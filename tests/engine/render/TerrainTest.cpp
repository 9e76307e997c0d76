#include "engine/render/Terrain.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <limits>

#include "engine/physics/PhysicsWorld.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(Terrain, IsAsHighAsItsColliderEverywhere) {
    TestWorld world;
    Terrain& terrain = GameObject::Create("Ground").AddComponent<Terrain>();
    terrain.transform.SetPosition({-20, 3, 5});
    terrain.layers.push_back({"Sand", Color::Yellow});
    terrain.Resize(8, {40, 80});
    for (float& height : terrain.heights) height = Random().Range(0.0f, 4.0f);
    terrain.paint[(3 * 9 + 2) * 2 + 1] = 2;  // sand at the corner (2, 3)
    terrain.Changed();

    for (int i = 0; i < 50; ++i) {
        const Vector3 above{Random().Range(-19.9f, 19.9f), 50, Random().Range(5.1f, 84.9f)};
        const RaycastHit hit = Physics().Raycast({above, Vector3::Down});
        ASSERT_TRUE(hit);
        EXPECT_NEAR(terrain.HeightAt(above), hit.point.y, 0.01f);
        EXPECT_GT(Vector3::Dot(terrain.NormalAt(above), hit.normal), 0.999f);
    }
    EXPECT_EQ(terrain.LayerAt({-20 + 2.5f * 5, 0, 5 + 3.5f * 10}), 1);
    EXPECT_EQ(terrain.LayerAt({-20 + 1.5f * 5, 0, 5 + 3.5f * 10}), 0);
    EXPECT_EQ(terrain.HeightAt({-500, 0, 500}), terrain.HeightAt({-20, 0, 85}));
}

// A town on the ground is named again twice a second, as long as the player builds.
TEST(Terrain, FloorsThatStayTakeLittleTimeInALargeTownToo) {
    TestWorld world;
    Terrain& terrain = GameObject::Create("Ground").AddComponent<Terrain>();
    const auto timeToKeep = [&](int count, int times) {
        std::vector<Bounds> floors;
        for (int i = 0; i < count; ++i) floors.push_back({{float(i % 200), 0, float(i / 200)}, Vector3::One / 2});
        terrain.KeepClear(floors);
        std::clock_t best = std::numeric_limits<std::clock_t>::max();
        for (int attempt = 0; attempt < 3; ++attempt) {
            const std::clock_t start = std::clock();
            for (int i = 0; i < times; ++i) terrain.KeepClear(floors);
            best = std::min(best, std::clock() - start);
        }
        EXPECT_EQ(terrain.KeptClear().size(), floors.size());
        return best;
    };
    // The same number of floors in all. If each were compared with each, the town would take 40 times as long.
    const std::clock_t villages = timeToKeep(1000, 40);
    EXPECT_LT(timeToKeep(40000, 1), 15 * villages);
}
