#include "engine/nav/NavMesh.h"

#include <gtest/gtest.h>

#include "engine/nav/NavAgent.h"
#include "engine/nav/NavObstacle.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Collects triangles to walk on.
class Ground {
public:
    Ground& Add(const std::vector<Vector3>& corners) {  // corners clockwise, seen from above
        const auto first = uint32_t(vertices.size());
        vertices.insert(vertices.end(), corners.begin(), corners.end());
        for (uint32_t i = 2; i < corners.size(); ++i)
            triangles.insert(triangles.end(), {first, first + i - 1, first + i});
        return *this;
    }
    Ground& Floor(float left, float back, float right, float front, float height) {
        return Add({{left, height, back}, {left, height, front}, {right, height, front}, {right, height, back}});
    }
    Ground& Box(Vector3 low, Vector3 high) {
        Floor(low.x, low.z, high.x, high.z, high.y);
        Add({{low.x, low.y, low.z}, {low.x, high.y, low.z}, {high.x, high.y, low.z}, {high.x, low.y, low.z}});
        Add({{high.x, low.y, high.z}, {high.x, high.y, high.z}, {low.x, high.y, high.z}, {low.x, low.y, high.z}});
        Add({{low.x, low.y, high.z}, {low.x, high.y, high.z}, {low.x, high.y, low.z}, {low.x, low.y, low.z}});
        return Add(
            {{high.x, low.y, low.z}, {high.x, high.y, low.z}, {high.x, high.y, high.z}, {high.x, low.y, high.z}});
    }
    void Build() { Navigation().BuildFrom(vertices, triangles); }

private:
    std::vector<Vector3> vertices;
    std::vector<uint32_t> triangles;
};

// A field of 40 by 40 m. A wall 3 m high divides it along x, with a door a metre wide at x = 10.
Ground WithDoor() {
    Ground ground;
    ground.Floor(-20, -20, 20, 20, 0);
    ground.Box({-20, 0, -0.25f}, {9.5f, 3, 0.25f}).Box({10.5f, 0, -0.25f}, {20, 3, 0.25f});
    return ground;
}

TEST(NavMesh, LeadsThroughTheDoor) {
    TestWorld world;
    EXPECT_FALSE(Navigation().Nearest({}, 5));
    EXPECT_EQ(Navigation().FindPath({}, {}).status, PathStatus::Invalid);
    WithDoor().Build();
    const NavPath path = Navigation().FindPath({0, 0, -5}, {0, 0, 5});
    EXPECT_EQ(path.status, PathStatus::Complete);
    EXPECT_TRUE((path.corners.front() - Vector3(0, 0, -5)).Length() < 0.1f);
    EXPECT_TRUE((path.corners.back() - Vector3(0, 0, 5)).Length() < 0.1f);
    EXPECT_NEAR(path.Length(), 2 * std::hypot(10, 5), 0.8f);
    for (size_t i = 1; i < path.corners.size(); ++i) {  // the path may cross the wall only in the door
        const Vector3 a = path.corners[i - 1], b = path.corners[i];
        if (a.z < 0 && b.z >= 0) {
            EXPECT_NEAR(a.x - a.z / (b.z - a.z) * (b.x - a.x), 10, 0.4f);
        }
    }
    EXPECT_EQ(Navigation().FindPath({0, 0, 5}, {0, 30, 0}).status, PathStatus::Invalid) << "in the air";
}

TEST(NavMesh, FindsTheNearestPoint) {
    TestWorld world;
    WithDoor().Build();
    const auto beside = Navigation().Nearest({0, 0.5f, 0.3f}, 2);
    ASSERT_TRUE(beside);
    EXPECT_NEAR(beside->z, 0.25f + 0.35f, 0.25f) << "a body's width from the wall";
    EXPECT_FALSE(Navigation().Nearest({0, 3, 5}, 2.5f));
    EXPECT_TRUE(Navigation().Nearest({0, 3, 5}, 3.1f));
    EXPECT_FALSE(Navigation().Nearest({NAN, 0, 0}, 3));
}

// Ground below two platforms 3 m up, of which one has a ramp of 30 degrees.
TEST(NavMesh, KnowsLevelsAndRamps) {
    TestWorld world;
    Ground ground;
    ground.Floor(-20, -20, 20, 20, -2);
    ground.Floor(-5, 5, 5, 15, 1).Floor(-18, 5, -10, 15, 1);
    ground.Add({{-1.5f, -2, -0.196f}, {-1.5f, 1, 5}, {1.5f, 1, 5}, {1.5f, -2, -0.196f}});
    ground.Build();
    const NavPath up = Navigation().FindPath({4, -2, 12}, {3, 1, 12});
    EXPECT_EQ(up.status, PathStatus::Complete);
    EXPECT_GT(up.Length(), 20) << "round by the ramp, not through the ceiling";
    EXPECT_NEAR(up.corners.front().y, -2, 0.05f);
    EXPECT_NEAR(up.corners.back().y, 1, 0.05f);

    const NavPath near = Navigation().FindPath({0, -2, -10}, {-14, 1, 10});
    EXPECT_EQ(near.status, PathStatus::Partial);
    EXPECT_LT(Vector3::Distance(near.corners.back(), {-14, 1, 10}), 6) << "as near as one gets";
    EXPECT_NEAR(Navigation().Nearest({0, 0.2f, 2.4f}, 1)->y, -2 + (2.4f + 0.196f) * 0.577f, 0.3f) << "on the ramp";
}

TEST(NavMesh, HeightsAreTrue) {
    for (const float height : {0.0f, 0.013f, -7.77f, 12.34f}) {
        TestWorld world;
        Ground ground;
        ground.Floor(-20, -20, 20, 20, height).Floor(20, -20, 30, 20, height + 0.3f);
        ground.Build();
        EXPECT_NEAR(Navigation().Nearest({1, height, 1}, 1)->y, height, 0.001f);
        EXPECT_NEAR(Navigation().Nearest({25, height, 1}, 1)->y, height + 0.3f, 0.03f);
        EXPECT_EQ(Navigation().FindPath({0, height, 0}, {25, height, 0}).status, PathStatus::Complete) << "a step";
    }
}

TEST(NavMesh, ObstaclesCloseTheDoorWhileTheyStandThere) {
    TestWorld world;
    auto& crate = GameObject::Create("crate");
    crate.GetTransform().SetPosition({0, 0.5f, -10});
    crate.AddComponent<NavObstacle>().size = {1.5f, 1, 1.5f};
    WithDoor().Build();
    const auto status = [] {
        const auto found = Navigation().FindPath({10, 0, -5}, {10, 0, 5}).status;
        EXPECT_EQ(Navigation().CanReach({10, 0, -5}, {10, 0, 5}), found == PathStatus::Complete);
        return found;
    };
    EXPECT_EQ(status(), PathStatus::Complete);
    EXPECT_FALSE(Navigation().Nearest({0, 0, -10}, 0.7f));
    crate.GetTransform().SetPosition({10, 0.5f, 0});
    world.RunSeconds(0.6);
    EXPECT_EQ(status(), PathStatus::Partial);
    EXPECT_TRUE(Navigation().Nearest({0, 0, -10}, 0.1f)) << "where it stood one can walk again";
    Destroy(crate);
    world.RunSeconds(0.3);
    EXPECT_EQ(status(), PathStatus::Complete);
}

TEST(NavMesh, ThinBarsCloseTheDoorWhereverTheyStand) {
    for (const float z : {0.0f, 0.04f, 0.08f, 0.12f, 0.16f}) {
        TestWorld world;
        auto& bars = GameObject::Create("bars");
        bars.GetTransform().SetPosition({10, 1, z});
        bars.AddComponent<NavObstacle>().size = {2, 2, 0.04f};
        WithDoor().Build();
        EXPECT_EQ(Navigation().FindPath({10, 0, -5}, {10, 0, 5}).status, PathStatus::Partial) << z;
    }
}

TEST(NavMesh, WaysLeadRoundWhatGivesWayIfThereIsRoom) {
    TestWorld world;
    auto& cart = GameObject::Create("cart");
    cart.GetTransform().SetPosition({0, 0.5f, -10});
    auto& obstacle = cart.AddComponent<NavObstacle>();
    obstacle.size = {3, 1, 3};
    obstacle.giving = true;
    WithDoor().Build();
    EXPECT_TRUE(Navigation().Nearest({0, 0, -10}, 0.1f)) << "somebody may stand on the cart";
    EXPECT_GT(Navigation().FindPath({-5, 0, -10}, {5, 0, -10}).Length(), 10.4f);
    cart.GetTransform().SetPosition({10, 0.5f, 0});
    world.RunSeconds(0.6);
    EXPECT_EQ(Navigation().FindPath({10, 0, -5}, {10, 0, 5}).status, PathStatus::Complete);
}

// --- Agents ---

NavAgent& MakeAgent(Vector3 place) {
    auto& object = GameObject::Create("agent");
    object.GetTransform().SetPosition(place);
    return object.AddComponent<NavAgent>();
}

TEST(NavAgent, WalksThroughTheDoorAndStops) {
    for (const double frame : {1.0 / 60, 0.1}) {
        TestWorld world;
        WithDoor().Build();
        auto& agent = MakeAgent({4, 0, -6});
        EXPECT_TRUE(agent.IsOnMesh());
        EXPECT_EQ(agent.RemainingDistance(), 0);
        EXPECT_TRUE(agent.SetDestination({4, 0, 6}));
        EXPECT_TRUE(agent.IsPathPending());
        agent.stoppingDistance = 1;
        float fastest = 0;
        double time = 0;
        while ((agent.IsPathPending() || agent.RemainingDistance() > 1.02f) && time < 20) {
            const Vector3 before = agent.transform.Position();
            world.Step(frame);
            time += frame;
            const Vector3 now = agent.transform.Position();
            fastest = std::max(fastest, Vector3::Distance(before, now) / float(frame));
            if (std::abs(now.z) < 0.3f) {
                EXPECT_NEAR(now.x, 10, 0.5f) << "not through the wall";
            }
        }
        EXPECT_LT(time, 8);
        EXPECT_NEAR(fastest, 3.5f, 0.05f);
        world.RunSeconds(1);
        EXPECT_EQ(agent.Velocity(), Vector3::Zero);
        EXPECT_NEAR(Vector3::Distance(agent.transform.Position(), {4, 0, 6}), 1, 0.1f);
        EXPECT_NEAR(agent.transform.EulerAngles().y, 311, 6) << "it looks where it went";
    }
}

TEST(NavAgent, ArrivesOnAHill) {
    TestWorld world;
    const auto onHill = [](float x, float z) { return Vector3(x, 8 * std::exp(-(x * x + z * z) / 120), z); };
    Ground hill;
    for (float x = -20; x < 20; x += 2)
        for (float z = -20; z < 20; z += 2)
            hill.Add({onHill(x, z), onHill(x, z + 2), onHill(x + 2, z + 2), onHill(x + 2, z)});
    hill.Build();
    auto& agent = MakeAgent(onHill(-10, -10));
    // Below these points in the air lie edges of the mesh's polygons, whose heights are rough.
    for (const Vector2 goal : {Vector2(-4, 4), {0, -8}, {8, -4}}) {
        ASSERT_TRUE(agent.SetDestination(onHill(goal.x, goal.y) + Vector3::Up * 6));
        world.RunSeconds(14);
        EXPECT_LT(agent.RemainingDistance(), 0.1f);
        EXPECT_EQ(agent.Velocity(), Vector3::Zero) << "runs to and fro at x = " << goal.x;
    }
}

TEST(NavAgent, ObeysItsSwitches) {
    TestWorld world;
    WithDoor().Build();
    auto& agent = MakeAgent({-10, 0, -10});
    agent.SetDestination({-10, 0, -3});
    world.RunSeconds(0.5);
    agent.SetStopped(true);
    world.RunSeconds(1);
    const Vector3 place = agent.transform.Position();
    EXPECT_GT(place.z, -9.5f);
    EXPECT_TRUE(agent.HasPath());
    world.RunSeconds(0.5);
    EXPECT_EQ(agent.transform.Position(), place);

    agent.SetStopped(false);
    agent.updatePosition = false;
    world.RunSeconds(1);
    EXPECT_EQ(agent.transform.Position(), place);
    EXPECT_GT(agent.NextPosition().z, place.z + 1);
    agent.updatePosition = true;

    EXPECT_TRUE(agent.Warp({5, 0.5f, 5}));
    EXPECT_FALSE(agent.HasPath());
    EXPECT_NEAR(agent.transform.Position().y, 0, 0.05f);
    EXPECT_FALSE(agent.Warp({5, 30, 5}));
    EXPECT_FALSE(agent.IsOnMesh());
    EXPECT_FALSE(agent.SetDestination({0, 0, 5}));

    // An agent that is moved by hand goes on from its new place.
    agent.transform.SetPosition({-5, 0, 5});
    world.RunFrames(2);
    EXPECT_TRUE(agent.SetDestination({-5, 0, 27})) << "the nearest point";
    agent.SetDestination({-5, 0, 8});
    world.RunSeconds(2);
    EXPECT_NEAR(agent.transform.Position().z, 8, 0.1f);
    agent.SetVelocity({0, 0, -3});
    world.RunFrames(2);
    EXPECT_LT(agent.transform.Position().z, 7.95f);
    agent.SetEnabled(false);
    EXPECT_FALSE(agent.HasPath());
}

TEST(NavAgent, TakesAnotherWayWhenItsOwnIsClosed) {
    TestWorld world;
    Ground ground = WithDoor();
    ground.Floor(20, -20, 30, 20, 0);  // a way round the end of the wall
    ground.Build();
    auto& agent = MakeAgent({10, 0, -12});
    agent.speed = 5;
    agent.SetDestination({10, 0, 8});
    world.RunSeconds(0.5);
    auto& crate = GameObject::Create("crate");
    crate.GetTransform().SetPosition({10, 0.5f, 0});
    crate.AddComponent<NavObstacle>().size = {1.5f, 1, 1.5f};
    float furthest = 0;
    world.RunUntil(
        [&] {
            furthest = std::max(furthest, agent.transform.Position().x);
            return agent.RemainingDistance() < 0.1f;
        },
        20);
    EXPECT_GT(furthest, 19.5f);
    EXPECT_NEAR(agent.transform.Position().z, 8, 0.2f);
}

// The mesh changes once more before the door opens.
TEST(NavAgent, WaitsWhereItsWayIsClosedAndGoesOnOnceItIsOpen) {
    TestWorld world;
    auto& crate = GameObject::Create("crate");
    crate.GetTransform().SetPosition({10, 0.5f, 0});
    crate.AddComponent<NavObstacle>().size = {1.5f, 1, 1.5f};
    WithDoor().Build();
    auto& agent = MakeAgent({10, 0, -5});
    agent.SetDestination({10, 0, 8});
    world.RunSeconds(6);
    ASSERT_LT(agent.transform.Position().z, 0);
    auto& other = GameObject::Create("other crate");
    other.GetTransform().SetPosition({-10, 0.5f, -10});
    other.AddComponent<NavObstacle>().size = {1.5f, 1, 1.5f};
    world.RunSeconds(1);
    Destroy(crate);
    world.RunSeconds(10);
    EXPECT_NEAR(agent.transform.Position().z, 8, 0.2f);
}

}  // namespace
}  // namespace game
