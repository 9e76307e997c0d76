#include <gtest/gtest.h>

#include "engine/nav/NavAgent.h"
#include "engine/nav/NavArea.h"
#include "engine/nav/NavLimits.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "support/TestWorld.h"

namespace game {
namespace {

GameObject& MakeBox(Vector3 center, Vector3 size, Quaternion turn = {}) {
    auto& box = GameObject::Create("box");
    box.GetTransform().SetPose(center, turn);
    box.GetTransform().SetLocalScale(size);
    box.AddComponent<BoxCollider>();
    return box;
}

// Ground, a wall with a door, a ramp of 25 degrees onto a roof, and two boxes that the navigation mesh must ignore.
void MakeYard() {
    MakeBox({0, -0.5f, 0}, {40, 1, 40});
    MakeBox({-5.5f, 1.5f, 0}, {29, 3, 0.5f});
    MakeBox({15, 1.5f, 0}, {10, 3, 0.5f});
    MakeBox({0, 2.8f, 12}, {10, 0.4f, 8});
    MakeBox({0, 1.26f, 4.95f}, {3, 0.4f, 7.1f}, Quaternion::Euler(-25, 0, 0));
    MakeBox({9.5f, 1, 0}, {2, 2, 2}).AddComponent<Body>();                           // can be pushed away
    MakeBox({9.5f, 1, 2}, {4, 2, 1}).GetComponent<BoxCollider>()->SetTrigger(true);  // a trigger, which stops nobody
}

TEST(NavScene, ReadsTheGroundFromTheColliders) {
    TestWorld world;
    MakeYard();
    auto& loot = GameObject::Create("loot");
    loot.GetTransform().SetPosition({-10, 0, -10});
    auto& area = loot.AddComponent<NavArea>();
    area.size = {6, 2, 6};
    area.area = 4;
    auto& grave = GameObject::Create("closed").AddComponent<NavArea>();
    grave.transform.SetPosition({-10, 0, -2.5f});
    grave.size = {3, 2, 3};
    grave.closed = true;
    Navigation().NameArea(4, "loot");
    MakeBox({44, -0.5f, 0}, {32, 1, 10});
    GameObject::Create("limits").AddComponent<NavLimits>().size = {60, 60, 60};

    auto& player = GameObject::Create("player");
    player.GetTransform().SetPosition({5, 1, -10});
    player.AddComponent<CharacterController>();

    const auto build = Navigation().Build();
    EXPECT_FALSE(Navigation().IsBuilt());
    EXPECT_TRUE(world.RunUntil([&] { return build.IsDone(); }));

    EXPECT_EQ(Navigation().FindPath({0, 0, -5}, {-10, 0, 10}).status, PathStatus::Complete) << "through the door";
    const NavPath up = Navigation().FindPath({9, 0, -8}, {0, 3, 14});
    EXPECT_EQ(up.status, PathStatus::Complete) << "up the ramp";
    EXPECT_NEAR(up.corners.back().y, 3, 0.04f);

    EXPECT_TRUE(Navigation().Nearest({5, 0, -10}, 0.1f)) << "under the player's feet";
    EXPECT_TRUE(Navigation().Nearest({29, 0, 0}, 0.5f));
    EXPECT_FALSE(Navigation().Nearest({36, 0, 0}, 5)) << "beyond the limits";

    const uint32_t lootOnly = 1u << Navigation().AreaByName("loot");
    const auto inLoot = Navigation().Nearest({-5, 0, -10}, 50, lootOnly);
    ASSERT_TRUE(inLoot);
    EXPECT_NEAR(inLoot->x, -7, 0.3f) << "the edge of the area";
    EXPECT_FALSE(Navigation().Nearest({10, 0, 10}, 5, lootOnly));
    EXPECT_FALSE(Navigation().Nearest({-10, 0, -2.5f}, 1));
    EXPECT_EQ(Navigation().AreaByName("lava"), -1);
}

// On a large map the mesh around the start is built first, so that actors there can walk at once.
TEST(NavScene, TheFirstMeshBeginsWhereItIsNeeded) {
    TestWorld world;
    world.SetRepeatable(true);
    MakeBox({0, -0.5f, 0}, {900, 1, 900});
    const Vector3 start{-400, 0, -400}, far{400, 0, 400};
    Navigation().Build(start);
    ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBegun(); }));
    world.RunFrames(2);
    EXPECT_FALSE(Navigation().IsBuilt());
    EXPECT_EQ(Navigation().FindPath(start, start + Vector3(20, 0, 20)).status, PathStatus::Complete);
    EXPECT_FALSE(Navigation().Nearest(far, 1)) << "it comes next, for somebody asked";
    world.RunFrames(2);
    EXPECT_TRUE(Navigation().Nearest(far, 1));
    EXPECT_FALSE(Navigation().IsBuilt());
    ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));
    const NavPath path = Navigation().FindPath(start, far);
    EXPECT_EQ(path.status, PathStatus::Complete);
    EXPECT_NEAR(path.Length(), Vector3::Distance(start, far), 1);
}

// Things of the second map would be put onto the ground of the first, on a hill or below a field.
TEST(NavScene, TheNextMapBeginsWithoutTheGroundOfTheLast) {
    TestWorld world;
    GameObject& first = MakeBox({0, 4.5f, 0}, {900, 1, 900});
    Navigation().BuildNow();
    DestroyNow(first);
    MakeBox({0, -0.5f, 0}, {900, 1, 900});
    Navigation().Build();
    EXPECT_FALSE(Navigation().IsBuilt());
    EXPECT_FALSE(Navigation().Nearest({0, 5, 0}, 2));
    ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));
    EXPECT_TRUE(Navigation().Nearest({0, 0, 0}, 0.1f));
}

TEST(NavScene, AgentsClimbTheRamp) {
    TestWorld world;
    MakeYard();
    Navigation().BuildNow();
    auto& walker = GameObject::Create("walker");
    walker.GetTransform().SetPosition({9, 0, -8});
    walker.AddComponent<BoxCollider>();  // the agent's own collider must not count as ground
    auto& agent = walker.AddComponent<NavAgent>();
    agent.speed = 6;
    ASSERT_TRUE(agent.SetDestination({0, 3, 14}));
    EXPECT_TRUE(world.RunUntil([&] { return !agent.IsPathPending() && agent.RemainingDistance() < 0.1f; }, 15));
    EXPECT_LT(Vector3::Distance(agent.transform.Position(), {0, 3, 14}), 0.2f);
}

// Walks from one side of a thin wall to the other, close to its end, at several speeds.
TEST(NavScene, AgentsGetRoundTheEndOfAWall) {
    for (const float speed : {1.5f, 3.5f, 7.0f})
        for (const float turn : {0.0f, 17.0f, 45.0f, 90.0f})
            for (const float aside : {-0.6f, -2.0f, -6.0f}) {
                TestWorld world;
                const Quaternion way = Quaternion::Euler(0, turn, 0);
                MakeBox({0, -0.5f, 0}, {40, 1, 40});
                MakeBox(way * Vector3(-5, 1, 0), {10, 2, 0.2f}, way);
                Navigation().BuildNow();
                auto& walker = GameObject::Create("walker");
                walker.GetTransform().SetPosition(way * Vector3(aside, 0, -0.7f));
                auto& agent = walker.AddComponent<NavAgent>();
                agent.speed = speed;
                agent.acceleration = speed * 4;
                const Vector3 goal = way * Vector3(-3, 0, 0.7f);
                agent.SetDestination(goal);
                EXPECT_TRUE(
                    world.RunUntil([&] { return Vector3::Distance(agent.transform.Position(), goal) < 0.3f; }, 15))
                    << speed << " m/s, turned by " << turn << ", from " << aside;
            }
}

}  // namespace
}  // namespace game
