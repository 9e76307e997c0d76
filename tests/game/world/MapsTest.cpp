#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"
#include "world/MapBuilder.h"

namespace game {
namespace {

// Somewhere in a house, as storey and place on its floor.
struct Spot {
    const char* house;
    int storey;
    float x, z;
};

constexpr Spot spots[] = {
    {"loft", 2, 2, 3},        {"loft", 4, 2, 0},          {"barn", 0, 0, 0},        {"barn", 1, 0, 2},
    {"lookout", 0, 0, 2},     {"lookout", 4, -1, 2},      {"cottage", 0, 2, 1},     {"cottage", 0, -3.2f, -2},
    {"corner-shop", 0, 1, 3}, {"corner-shop", 2, -4, -2}, {"corner-shop", 3, 0, 0}, {"townhouse", 0, 1, 4},
    {"townhouse", 2, 3, -1},  {"apartments", 0, 1, 4},    {"apartments", 3, -2, 4}, {"apartments", 4, 0, 0},
    {"cafe", 0, 2, 3},        {"cafe", 1, 2, 3},          {"office", 4, 0, 0},      {"office", 8, 0, 2},
    {"town-hall", 1, -8, 3},  {"town-hall", 2, 8, 2},     {"town-hall", 5, 0, 1},
};

TEST(Maps, PlayersCanWalkIntoEveryHouseAndUpToItsRoof) {
    for (const char* map : {"Flatgrass", "BigCity"}) {
        TestWorld world;
        world.SetRepeatable(true);
        SetUpCollisionLayers();
        GetScenes().LoadNow(map);
        ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));

        const auto& spawnPoints = GameObject::Find("Map/SpawnPoints")->GetTransform().Children();
        EXPECT_GE(spawnPoints.size(), 8u);
        const Vector3 start = spawnPoints.front()->Position();
        auto isReached = [&](const std::string& name, Vector3 place) {
            const NavPath path = Navigation().FindPath(start, place);
            EXPECT_TRUE(path.status == PathStatus::Complete && std::abs(path.corners.back().y - place.y) < 0.5f)
                << map << ": " << name << " at " << place.x << ", " << place.y << ", " << place.z;
        };
        for (Transform* point : spawnPoints) isReached("spawn point", point->Position());
        for (Transform* thing : GameObject::Find("Map")->GetTransform().Children())
            for (const Spot& spot : spots)
                if (thing->Name() == spot.house)
                    isReached(spot.house + std::string(" storey ") + std::to_string(spot.storey),
                              thing->TransformPoint({spot.x, 0.12f + 3.2f * float(spot.storey), spot.z}));

        const int loot = Navigation().AreaByName("loot");
        EXPECT_EQ(loot, 4);
        EXPECT_TRUE(Navigation().Nearest(start, 60, 1u << loot));
    }
}

TEST(Maps, NothingLeavesThem) {
    TestWorld world;
    MapData map;
    map.ground.size = 100;
    map.ground.cells = 20;
    map.ground.flatRadius = 20;
    MapBuilder().Build(map);
    for (const Vector3 speed : {Vector3(70, 40, 0), {-30, 90, 50}, {0, -200, 0}, {0, 150, 0}}) {
        Body& ball = MakeBall({0, 1, 0}, 0.3f);
        ball.SetVelocity(speed);
        world.RunSeconds(12);
        const Vector3 place = ball.transform.Position();
        EXPECT_LT(std::max(std::abs(place.x), std::abs(place.z)), 50);
        EXPECT_GT(place.y, -10);
    }
}

}  // namespace
}  // namespace game
