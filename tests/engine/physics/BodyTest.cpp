#include <gtest/gtest.h>

#include "engine/physics/ConstantForce.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Things.h"
#include "engine/render/Terrain.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(Body, FallsComesToRestAndSleeps) {
    TestWorld world;
    MakeGround();
    Body& crate = MakeCrate({0, 5, 0});
    world.RunSeconds(0.5);
    EXPECT_NEAR(crate.Velocity().y, -9.81f * 0.5f, 0.2f);
    EXPECT_NEAR(crate.transform.Position().y, 5 - 9.81f * 0.125f, 0.15f);

    world.RunSeconds(4);
    EXPECT_TRUE(crate.IsSleeping());
    EXPECT_NEAR(crate.transform.Position().y, 0.5f, 0.01f);
    EXPECT_NEAR(Vector3::Angle(crate.transform.Up(), Vector3::Up), 0, 0.5f);

    crate.AddForce({0, 5, 0}, ForceMode::Impulse);
    EXPECT_FALSE(crate.IsSleeping());
    EXPECT_NEAR(crate.Velocity().y, 5, 1e-4f);
}

TEST(Body, SleepsOnAMesh) {
    TestWorld world;
    GameObject::Create("Ground").AddComponent<Terrain>();
    Body& crate = MakeCrate({50, 0.6f, 50});
    world.RunSeconds(3);
    EXPECT_TRUE(crate.IsSleeping());
}

// A valley between two hills: a wide thing within the ground's bounds comes near its triangles only on the floor.
TEST(Body, LandsOnAMeshHoweverItIsTurnedAndScaled) {
    struct Case {
        Quaternion turn;
        Vector3 scale;
    };
    for (const auto& [turn, scale] : {Case{{}, Vector3::One}, Case{Quaternion::Euler(90, 30, 0), {0.1f, 4, 2}},
                                      Case{Quaternion::Euler(10, 200, 70), {3, -0.5f, 1}}}) {
        SCOPED_TRACE(scale.x);
        TestWorld world;
        auto mesh = std::make_shared<Mesh>();
        for (const Vector3 corner :
             {Vector3(-50, 30, -50), Vector3(-50, 30, 50), Vector3(-20, 0, -50), Vector3(-20, 0, 50),
              Vector3(20, 0, -50), Vector3(20, 0, 50), Vector3(50, 30, -50), Vector3(50, 30, 50)}) {
            const Vector3 local = turn.Inverse() * corner;
            mesh->vertices.push_back({local.x / scale.x, local.y / scale.y, local.z / scale.z});
        }
        mesh->triangles = {0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4, 4, 5, 6, 5, 7, 6};
        auto& ground = GameObject::Create("Valley");
        ground.GetTransform().SetPosition({100, 0, -40});
        ground.GetTransform().SetRotation(turn);
        ground.GetTransform().SetLocalScale(scale);
        ground.AddComponent<MeshCollider>().SetMesh(mesh);
        Body& bench = MakeCrate({110, 8, -10}, 1, {6, 1, 1});
        GameObject& half = bench.gameObject.AddChild("Half", {0, 0, 1});
        half.AddComponent<BoxCollider>().SetSize({6, 1, 1});
        world.RunSeconds(4);
        EXPECT_NEAR(bench.transform.Position().y, 0.5f, 0.02f);
        bench.SetVelocity({0, 6, 0});
        world.RunSeconds(4);
        EXPECT_NEAR(bench.transform.Position().y, 0.5f, 0.02f);
    }
}

TEST(Body, WakesWhenItsSupportGoes) {
    TestWorld world;
    BoxCollider& table = MakeBlock({0, 0, 0}, {2, 1, 2});
    Body& crate = MakeCrate({0, 1.01f, 0});
    world.RunSeconds(3);
    ASSERT_TRUE(crate.IsSleeping());
    table.gameObject.SetActive(false);
    world.RunSeconds(0.5);
    EXPECT_LT(crate.transform.Position().y, 0.5f);
}

// A frozen table that is carried away leaves nothing in the air.
TEST(Body, FallsFromASupportThatIsTakenAway) {
    for (const Vector3 way : {Vector3(0, -0.04f, 0), Vector3(0, -0.5f, 0), Vector3(0.3f, 0, 0), Vector3(5, 0, 0)}) {
        SCOPED_TRACE(way.x - way.y);
        TestWorld world;
        Body& table = MakeCrate({0, 0, 0}, 1, {1, 1, 1});
        table.SetKinematic(true);
        Body& crate = MakeCrate({0, 1.01f, 0});
        world.RunSeconds(3);
        ASSERT_TRUE(crate.IsSleeping());
        for (int i = 0; i < 50; ++i) {
            table.transform.SetPosition(table.transform.Position() + way);
            world.Step(0.02);
        }
        EXPECT_LT(crate.transform.Position().y, 0.5f);
    }
}

// The crates above sleep until the moment in which the lowest one is gone.
TEST(Body, FallsWhenItsSupportIsShotAway) {
    for (const float speed : {10.0f, 20.0f, 60.0f}) {
        SCOPED_TRACE(speed);
        TestWorld world;
        MakeGround();
        Body &lowest = MakeCrate({0, 0.5f, 0}), &middle = MakeCrate({0, 1.5f, 0}), &top = MakeCrate({0, 2.5f, 0});
        world.RunSeconds(3);
        ASSERT_TRUE(top.IsSleeping());
        lowest.SetVelocity({speed, 0, 0});
        world.RunSeconds(2);
        EXPECT_LT(middle.transform.Position().y, 1);
        EXPECT_LT(top.transform.Position().y, 2);
    }
}

// People who stand beside a tree move a little. If that woke the tree, a village would never rest.
TEST(Body, SleepsNearAMovingOneUntilTheyTouch) {
    TestWorld world;
    MakeGround();
    Body& ball = MakeBall({0, 0.5f, 0});
    Body& hand = MakeBall({0.8f, 1.4f, 0});
    hand.SetKinematic(true);
    const auto move = [&](Vector3 to) {
        hand.transform.SetPosition(to);
        world.Step(0.02);
    };
    for (int i = 0; i < 200; ++i) move({0.8f, 1.4f + 0.02f * float(i % 2), 0});
    EXPECT_TRUE(ball.IsSleeping());
    for (int i = 0; i < 20; ++i) move({0.8f - 0.02f * float(i), 1.4f - 0.04f * float(i), 0});
    EXPECT_FALSE(ball.IsSleeping());
    EXPECT_LT(ball.transform.Position().x, -0.1f);
}

TEST(Body, TakesForcesByMode) {
    TestWorld world;
    struct Case {
        ForceMode mode;
        float speed;  // of a body of 4 kg, after 1 s of pushing with 8 or a single push of 8
    };
    for (auto [mode, speed] : {Case{ForceMode::Force, 2}, Case{ForceMode::Acceleration, 8}, Case{ForceMode::Impulse, 2},
                               Case{ForceMode::VelocityChange, 8}}) {
        Body& crate = MakeCrate({0, 100, 0}, 4);
        crate.SetUsesGravity(false);
        const bool lasting = mode == ForceMode::Force || mode == ForceMode::Acceleration;
        for (int i = 0; i < 50; ++i) {
            if (lasting || i == 0) crate.AddForce({8, 0, 0}, mode);
            world.Step(0.02);
        }
        EXPECT_NEAR(crate.Velocity().x, speed, 0.01f) << int(mode);
        DestroyNow(crate.gameObject);
    }
}

TEST(Body, TurnsFromPushesOffItsCentre) {
    TestWorld world;
    Body& crate = MakeCrate({0, 10, 0}, 2);
    crate.SetUsesGravity(false);
    crate.SetAngularDrag(0);
    crate.AddForceAt({0, 0, 3}, {0.5f, 10, 0}, ForceMode::Impulse);
    // A cube with edges of 1 m and a mass of 2 kg has a moment of inertia of 1/3.
    EXPECT_NEAR(crate.AngularVelocity().y, -4.5f, 0.01f);
    EXPECT_NEAR(crate.VelocityAt({0.5f, 10, 0}).z, 1.5f + 2.25f, 0.01f);
    crate.SetAngularVelocity({0, 100, 0});
    EXPECT_NEAR(crate.AngularVelocity().y, 7, 1e-3f) << "the usual top speed";
    world.RunSeconds(0.1);
    EXPECT_NEAR(crate.transform.EulerAngles().y, 0.1f * 7 * RadiansToDegrees, 2);
}

TEST(Body, KeepsToItsFreeAxes) {
    TestWorld world;
    Body& crate = MakeCrate({0, 10, 0});
    crate.SetFrozenAxes(Freeze::PositionY | Freeze::RotationX | Freeze::RotationZ);
    crate.AddForceAt({3, 3, 3}, {0.5f, 10.5f, 0}, ForceMode::Impulse);
    world.RunSeconds(0.2);
    const Vector3 position = crate.transform.Position(), turning = crate.AngularVelocity();
    EXPECT_EQ(position.y, 10);
    EXPECT_GT(position.x, 0.1f);
    EXPECT_NEAR(turning.x, 0, 1e-4f);
    EXPECT_NEAR(turning.z, 0, 1e-4f);
    EXPECT_NE(turning.y, 0);
}

TEST(Body, LosesSpeedByDrag) {
    TestWorld world;
    Body& ball = MakeBall({0, 10, 0});
    ball.SetUsesGravity(false);
    ball.SetDrag(2);
    ball.SetVelocity({10, 0, 0});
    for (int i = 0; i < 50; ++i) world.Step(0.02);
    EXPECT_NEAR(ball.Velocity().x, 10 * std::pow(1 - 2 * 0.02f, 50), 0.01f);
}

TEST(Body, GoesWhereItsTransformIsPut) {
    TestWorld world;
    Body& ball = MakeBall({0, 10, 0});
    ball.SetUsesGravity(false);
    ball.SetVelocity({0, 0, 5});
    world.Step(0.02);
    ball.transform.SetPosition({50, 20, 0});
    EXPECT_EQ(ball.Position(), (Vector3{50, 20, 0}));
    world.Step(0.02);
    EXPECT_NEAR(ball.transform.Position().z, 0.1f, 1e-3f) << "it keeps its speed";
    EXPECT_NEAR(ball.transform.Position().x, 50, 1e-3f);
}

TEST(Body, KinematicOnesPushOthersWhenTheyMove) {
    TestWorld world;
    MakeGround();
    Body& pusher = MakeCrate({-2, 0.5f, 0}, 1);
    pusher.SetKinematic(true);
    Body& crate = MakeCrate({0, 0.5f, 0}, 1000);
    world.RunSeconds(1);
    EXPECT_NEAR(pusher.transform.Position().y, 0.5f, 1e-5f);
    for (int i = 1; i <= 50; ++i) {
        pusher.MoveTo({-2 + i * 0.06f, 0.5f, 0});
        world.Step(0.02);
    }
    EXPECT_NEAR(pusher.Velocity().x, 3, 0.01f);
    EXPECT_NEAR(pusher.transform.Position().x, 1, 1e-4f);
    EXPECT_NEAR(crate.transform.Position().x, 2, 0.1f);
    EXPECT_GT(crate.Velocity().x, 2.5f);
    pusher.AddForce({0, 1000, 0});
    world.RunSeconds(0.1);
    EXPECT_NEAR(pusher.transform.Position().y, 0.5f, 1e-5f);
}

TEST(Body, MakesOneShapeOfAllCollidersOnItsTree) {
    TestWorld world;
    MakeGround();
    // Two crates on one body, a metre left and right of its object. The right one is three times as large.
    auto& object = GameObject::Create("dumb-bell");
    object.GetTransform().SetPosition({0, 3, 0});
    for (float side : {-1.0f, 1.0f}) {
        auto& part = GameObject::Create("part", &object.GetTransform());
        part.GetTransform().SetLocalPosition({side, 0, 0});
        part.AddComponent<BoxCollider>().SetSize({1, 1, side < 0 ? 1.0f : 3.0f});
    }
    Body& body = object.AddComponent<Body>();
    EXPECT_NEAR(body.CenterOfMass().x, 0.5f, 1e-4f);
    body.SetCenterOfMass({0.1f, 0, 0});
    EXPECT_NEAR(body.WorldCenterOfMass().x, 0.1f, 1e-4f);
    body.ResetCenterOfMass();
    world.RunSeconds(3);
    EXPECT_NEAR(object.GetTransform().Position().y, 0.5f, 0.02f);
    EXPECT_NEAR(Vector3::Angle(object.GetTransform().Up(), Vector3::Up), 0, 1);

    // Parts may be switched off, added and moved at any time. The small crate alone rests on its own underside.
    object.GetTransform().Child(1).gameObject.SetActive(false);
    EXPECT_NEAR(body.CenterOfMass().x, -1, 1e-4f);
    object.GetTransform().Child(0).SetLocalPosition({0, 2, 0});
    world.RunSeconds(3);
    EXPECT_NEAR(object.GetTransform().Position().y, -1.5f, 0.02f);
}

TEST(Body, BelowAnotherBodyIsItsOwn) {
    TestWorld world;
    MakeGround();
    Body& upper = MakeCrate({0, 0.5f, 0});
    Body& lower = MakeCrate({3, 0.5f, 0});
    lower.transform.SetParent(&upper.transform);
    world.RunSeconds(2);
    upper.SetVelocity({-5, 0, 0});
    world.RunSeconds(1);
    EXPECT_LT(upper.transform.Position().x, -0.5f);
    EXPECT_NEAR(lower.transform.Position().x, 3, 0.01f);
    lower.SetKinematic(true);
    const float apart = lower.transform.Position().x - upper.transform.Position().x;
    upper.SetVelocity({-5, 0, 0});
    world.RunSeconds(1);
    EXPECT_NEAR(lower.transform.Position().x - upper.transform.Position().x, apart, 0.01f)
        << "a kinematic body goes with the object above";
    lower.transform.SetLocalPosition({0.5f, 0, 0});
    const Vector3 place = upper.transform.Position();
    world.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(upper.transform.Position(), place), 0.01f) << "and doesn't push it";
}

TEST(Body, WhatHangsOnAThingThatIsTurnedGoesOnAlikeWhoeverLooks) {
    const auto endOf = [](bool looks) {
        TestWorld world;
        Body& cart = MakeCrate({0, 3, 0});
        Body& wheel = MakeBall({1, 3, 0}, 0.3f);
        wheel.transform.SetParent(&cart.transform);
        for (Body* body : {&cart, &wheel}) body->SetInterpolated(true);
        for (int i = 0; i < 90; ++i) {
            cart.transform.SetRotation(cart.transform.Rotation() * Quaternion::Euler(0, 1, 0));
            if (looks) Physics().Raycast({{0, 50, 0}, Vector3::Up}, 1);
            world.Step(1.0 / 70);
        }
        return wheel.transform.Position();
    };
    EXPECT_EQ(endOf(true), endOf(false));
}

TEST(Body, GlidesBetweenTheSteps) {
    TestWorld world;
    Time().HoldPhysics(true);  // as while a saved map is put up
    world.RunSeconds(1);
    Time().HoldPhysics(false);
    Body& ball = MakeBall({0, 10, 0});
    ball.SetUsesGravity(false);
    ball.SetInterpolated(true);
    ball.SetVelocity({10, 0, 0});
    float last = -1, shortest = 1, longest = 0;
    for (int i = 0; i < 60; ++i) {
        world.Step(1.0 / 144);
        const float x = ball.transform.Position().x;
        if (i > 5) {
            shortest = std::min(shortest, x - last);
            longest = std::max(longest, x - last);
        }
        last = x;
    }
    EXPECT_NEAR(shortest, 10 / 144.0f, 1e-3f);
    EXPECT_NEAR(longest, 10 / 144.0f, 1e-3f);
    EXPECT_GT(ball.Position().x, last);
}

TEST(Body, FastOnesDoNotTunnelWhenContinuous) {
    TestWorld world;
    MakeBlock({0, 0, 10}, {1000, 1000, 0.02f});
    struct Case {
        const char* name;
        Vector3 size;  // size of a box, or diameter of a ball if only x is given
        bool compound;
    };
    for (const Case& test :
         {Case{"ball", {0.2f, 0, 0}, false}, Case{"dumb-bell", {0.2f, 0, 0}, true}, Case{"crate", {1, 1, 1}, false},
          Case{"plank", {2, 0.1f, 0.3f}, false}, Case{"spear", {0.1f, 0.1f, 2}, true}}) {
        for (float speed : {15.0f, 60.0f, 300.0f}) {
            for (float slant : {0.0f, 50.0f}) {
                const Vector3 way = Quaternion::Euler(0, slant, 0) * Vector3::Forward;
                Body& shot = test.size.y > 0 ? MakeCrate({}, 1, test.size) : MakeBall({}, test.size.x / 2);
                if (test.compound) {
                    auto& part = GameObject::Create("part", &shot.transform);
                    part.GetTransform().SetLocalPosition({0.3f, 0, 0});
                    part.AddComponent<BoxCollider>().SetSize({0.1f, 0.1f, 0.4f});
                }
                shot.SetUsesGravity(false);
                shot.SetContinuous(true);
                shot.SetVelocity(way * speed);
                shot.SetAngularVelocity({1, 2, 3});
                for (int i = 0; i < 50 && shot.Velocity().z > speed * 0.45f; ++i) world.Step(0.02);
                world.Step(0.1);
                EXPECT_LT(shot.transform.Position().z, 10) << test.name << " at " << speed << ", slanted by " << slant;
                EXPECT_LT(shot.Velocity().z, speed * 0.45f) << test.name << " at " << speed << ": it gets there";
                DestroyNow(shot.gameObject);
            }
        }
    }
}

TEST(Body, SmallOnesDoNotFallThroughAThinFloor) {
    TestWorld world;
    MakeBlock({0, -0.01f, 0}, {200, 0.02f, 200});
    std::vector<Body*> things;
    for (const float height : {10.0f, 25.0f, 60.0f})
        for (const Vector3 size : {Vector3(0.4f, 0.05f, 0.3f), Vector3(0.1f, 0.3f, 0.1f), Vector3(0.6f, 0.6f, 0.2f)})
            for (int i = 0; i < 8; ++i)
                things.push_back(&MakeCrate({float(things.size()) - 40, height + float(i) * 0.05f, 0}, 2, size));
    world.RunSeconds(6);
    EXPECT_EQ(std::ranges::count_if(things, [](const Body* each) { return each->Position().y < -0.1f; }), 0);
}

TEST(Body, SmallOnesStayOnAPlatformThatRisesTowardsThem) {
    TestWorld world;
    Body& platform = MakeBlock({0, 0, 0}, {200, 0.2f, 200}).gameObject.AddComponent<Body>();
    platform.SetKinematic(true);
    std::vector<Body*> things;
    for (int i = 0; i < 80; ++i) {
        things.push_back(&MakeCrate({float(i) * 2 - 80, i % 4 < 2 ? 10.0f : 25.0f, 0}, 2,
                                    i % 2 ? Vector3(0.4f, 0.05f, 0.3f) : Vector3(0.1f, 0.3f, 0.1f)));
        things.back()->transform.SetRotation(Quaternion::Euler(50.0f * i, 0, 70.0f * i));
    }
    for (int i = 0; i < 200; ++i) {
        platform.MoveTo(platform.Position() + Vector3::Up * 0.02f);
        world.Step(0.02);
    }
    const float height = platform.Position().y;
    EXPECT_EQ(std::ranges::count_if(things, [&](const Body* each) { return each->Position().y < height; }), 0);
}

TEST(Body, SmallOnesStayOnTheFloorOfALiftThatGoesDown) {
    for (const float speed : {2.0f, 3.0f, 8.0f}) {
        SCOPED_TRACE(speed);
        TestWorld world;
        Body& lift = MakeBlock({0, 0, 0}, {4, 0.2f, 4}).gameObject.AddComponent<Body>();
        lift.SetKinematic(true);
        const Body &box = MakeCrate({0, 0.15f, 0}, 1, {0.1f, 0.1f, 0.1f}),
                   &phone = MakeCrate({1, 0.12f, 0}, 1, {0.08f, 0.04f, 0.15f});
        float highest = 0;  // metres above the lift
        for (int i = 0; i < 250; ++i) {
            lift.MoveTo(lift.Position() + Vector3::Down * speed * 0.02f * std::min(i / 50.0f, 1.0f));
            world.Step(0.02);
            highest = std::max({highest, box.Position().y - lift.Position().y, phone.Position().y - lift.Position().y});
        }
        EXPECT_LT(highest, 0.2f);
    }
}

TEST(Body, WhatFallsTogetherStaysTogether) {
    TestWorld world;
    const Body& upper = MakeCrate({0, 60.06f, 0}, 1, {0.4f, 0.05f, 0.4f});
    const Body& lower = MakeCrate({0, 60, 0}, 1, {0.4f, 0.05f, 0.4f});
    while (lower.Position().y > 2) {
        world.RunFrames(1);
        ASSERT_NEAR(upper.Position().y - lower.Position().y, 0.06f, 0.01f) << lower.Position().y;
    }
}

// Bullet pushes a thin one on down once its middle is below the ground.
TEST(Body, ThinOnesStayOnTheGround) {
    TestWorld world;
    GameObject::Create("ground").AddComponent<Terrain>();
    std::vector<Body*> things;
    for (const Vector3 size : {Vector3(0.4f, 0.03f, 0.3f), Vector3(0.1f, 0.3f, 0.1f), Vector3(3, 0.05f, 0.3f)})
        for (int i = 0; i < 20; ++i) {
            Body& thing = MakeCrate({4.3f * i + 8, i % 2 ? 2.0f : 20.0f, size.x * 10 + 20}, 2, size);
            thing.transform.SetRotation(Quaternion::Euler(50.0f * i, 0, 70.0f * i));
            things.push_back(&thing);
        }
    world.RunSeconds(5);
    EXPECT_EQ(std::ranges::count_if(things, [](const Body* each) { return each->Position().y < 0; }), 0);
}

TEST(Body, ThrownUpOnesStayBelowAThinRoof) {
    TestWorld world;
    auto roof = std::make_shared<Mesh>();
    for (const float height : {3.0f, 2.98f})
        for (const Vector3 corner : {Vector3(-9, 0, -9), Vector3(-9, 0, 9), Vector3(9, 0, 9), Vector3(9, 0, -9)})
            roof->vertices.push_back(corner.WithY(height));
    roof->triangles = {0, 1, 2, 0, 2, 3, 4, 6, 5, 4, 7, 6};
    GameObject::Create("roof").AddComponent<MeshCollider>().SetMesh(roof);
    std::vector<Body*> things;
    for (int i = 0; i < 12; ++i) {
        things.push_back(&MakeCrate({i * 1.3f - 7, 1, 2}, 2, Vector3::One * 0.5f));
        things.back()->SetVelocity({0, 8, 0});
    }
    world.RunSeconds(0.7);
    EXPECT_EQ(std::ranges::count_if(things, [](const Body* each) { return each->Position().y > 2.9f; }), 0);
}

// The bodies are pulled against the wall all the time.
TEST(Body, FastOnesComeFreeOfTheWallThatTheyArePressedAgainst) {
    TestWorld world;
    // A loose door is pulled against the side of its frame, and then forward as well: it must come out.
    for (const float side : {-1.0f, 1.0f}) MakeBlock({side * 1.61f, 0, 0}, {2, 2, 0.3f});
    Body& leaf = MakeCrate({}, 14, {1.2f, 2, 0.08f});
    leaf.SetUsesGravity(false);
    leaf.SetContinuous(true);
    for (int i = 0; i < 50; ++i) {
        leaf.SetVelocity({-22, 0, i < 5 ? 0.0f : 11.0f});
        world.Step(0.02);
    }
    EXPECT_GT(leaf.Position().z, 1);

    // Bodies that are pressed against a wall never pass through it.
    const Pose wall{{300, 50, -200}, Quaternion::Euler(10, 33, 0)};
    MakeBlock(wall.position, {1000, 1000, 0.02f}).transform.SetRotation(wall.rotation);
    for (const Vector3 size : {Vector3(1, 1, 1), Vector3(1.2f, 2, 0.08f), Vector3(0.1f, 0.1f, 2)})
        for (const float speed : {0.1f, 3.0f, 30.0f, 200.0f})
            for (const float along : {0.0f, 5.0f, 40.0f}) {
                Body& thing = MakeCrate(wall.position + wall.rotation * Vector3(0, 0, -1.2f), 1, size);
                thing.SetUsesGravity(false);
                thing.SetContinuous(true);
                for (int i = 0; i < 500; ++i) {
                    thing.SetVelocity(wall.rotation * Vector3(i % 100 < 50 ? along : -along, 1, speed));
                    world.Step(0.02);
                }
                const Vector3 place = wall.rotation.Inverse() * (thing.Position() - wall.position);
                EXPECT_LT(place.z, 0) << size.z << " at " << speed << " and " << along;
                DestroyNow(thing.gameObject);
            }
}

TEST(Body, FastOnesHitEachOther) {
    TestWorld world;
    Body& target = MakeCrate({0, 0, 30}, 1, {0.5f, 0.5f, 0.1f});
    target.SetUsesGravity(false);
    Body& shot = MakeBall({0, 0, 0}, 0.1f);
    shot.SetUsesGravity(false);
    shot.SetContinuous(true);
    shot.SetVelocity({0, 0, 200});
    world.RunSeconds(1);
    EXPECT_GT(target.Velocity().z, 50);
    EXPECT_LT(shot.transform.Position().z, target.transform.Position().z);
}

TEST(Body, ExplosionsPushAwayAndUp) {
    TestWorld world;
    struct Case {
        Vector3 place;
        float lift, speed;  // the expected speed after a push of 10
    };
    for (auto [place, lift, speed] : {Case{{2.5f, 0, 0}, 0, 5}, Case{{5, 0, 0}, 0, 0}, Case{{2.5f, 0, 0}, 2.5f, 5}}) {
        Body& ball = MakeBall(place);
        ball.AddExplosionForce(10, {0, 0, 0}, 4, lift, ForceMode::VelocityChange);
        EXPECT_NEAR(ball.Velocity().Length(), speed, 0.01f);
        EXPECT_NEAR(ball.Velocity().y, lift > 0 ? speed * std::sqrt(0.5f) : 0, 0.01f);
        DestroyNow(ball.gameObject);
    }
}

TEST(Body, ConstantForcesLastAndFollowTheObject) {
    TestWorld world;
    Body& crate = MakeCrate({0, 0, 0}, 2);
    crate.SetUsesGravity(false);
    crate.transform.SetEulerAngles({0, 90, 0});
    auto& force = crate.gameObject.AddComponent<ConstantForce>();
    force.force = {0, 4, 0};
    force.relativeForce = {0, 0, 2};
    for (int i = 0; i < 50; ++i) world.Step(0.02);
    EXPECT_NEAR(crate.Velocity().y, 2, 0.05f);
    EXPECT_NEAR(crate.Velocity().x, 1, 0.05f);
}

TEST(Body, RollsToAStop) {
    TestWorld world;
    MakeGround();
    Body& ball = MakeBall({0, 0.5f, 0});
    ball.SetVelocity({2, 0, 0});
    world.RunSeconds(1);
    EXPECT_NEAR(ball.Velocity().x, 1.15f, 0.1f);
    EXPECT_TRUE(world.RunUntil([&] { return ball.IsSleeping(); }, 8));
}

TEST(Body, LeaningThingsFallOverOrBack) {
    struct Case {
        const char* thing;
        Vector3 size;
        float lean;  // degrees
        bool falls;
    };
    for (const auto& [thing, size, lean, falls] :
         {Case{"a fridge", {0.8f, 1.8f, 0.7f}, 19, false}, Case{"a fridge", {0.8f, 1.8f, 0.7f}, 23.5f, true},
          Case{"a clock", {0.5f, 2, 0.4f}, 9, false}, Case{"a clock", {0.5f, 2, 0.4f}, 13.5f, true},
          Case{"a crate", {1, 1, 1}, 43, false}, Case{"a crate", {1, 1, 1}, 47, true}}) {
        SCOPED_TRACE(testing::Message() << thing << " that leans by " << lean << " degrees");
        TestWorld world;
        MakeGround();
        const float angle = lean * DegreesToRadians;
        Body& body = MakeCrate({0, (size.y * std::cos(angle) + size.z * std::sin(angle)) / 2, 0}, 50, size);
        body.transform.SetEulerAngles({lean, 0, 0});
        world.RunSeconds(5);
        EXPECT_NEAR(Vector3::Angle(body.transform.Up(), Vector3::Up), falls ? 90 : 0, 1);
        EXPECT_TRUE(body.IsSleeping());
    }
}

TEST(Body, LongThingsTip) {
    TestWorld world;
    MakeGround();
    MakeBlock({0, 2, -10}, {20, 4, 20});
    const Body& plank = MakeCrate({0, 4.1f, 0.5f}, 100, {3, 0.2f, 8});  // its middle is half a metre over the edge

    Body& seesaw = MakeCrate({30, 1, 0}, 10, {0.5f, 0.1f, 4});
    seesaw.gameObject.AddComponent<HingeJoint>([](HingeJoint& hinge) { hinge.axis = Vector3::Right; });
    MakeCrate({30, 1.3f, 1.5f}, 20, Vector3::One * 0.4f);
    MakeCrate({30, 1.3f, -0.75f}, 36, Vector3::One * 0.4f);
    world.RunSeconds(8);
    EXPECT_LT(plank.Position().y, 3.8f);
    EXPECT_LT(seesaw.transform.Forward().y, -0.3f) << "20 kg at 1.5 m weigh more than 36 kg at 0.75 m";
}

TEST(Body, DominoesPushEachOtherOver) {
    TestWorld world;
    MakeGround();
    std::vector<Body*> row;
    for (int i = 0; i < 12; ++i) row.push_back(&MakeCrate({0, 1, float(i)}, 50, {1, 2, 0.4f}));
    world.RunSeconds(0.5);
    while (row.front()->transform.Up().y > 0.9f) {
        row.front()->SetAngularVelocity({1.5f, 0, 0});
        world.Step(0.02);
    }
    world.RunSeconds(15);
    for (const Body* each : row) EXPECT_LT(each->transform.Up().y, 0.9f) << each->Position().z;
}

TEST(Body, StacksOfThinThingsStand) {
    const struct {
        const char* where;
        std::vector<float> stacks;  // places along a table; one stack alone stands on the ground
        int boxes;                  // on one another, beside the books
    } cases[] = {{"alone", {0}, 0},
                 {"beside a vase", {0}, 1},
                 {"beside a higher stack of boxes", {0}, 4},
                 {"beside two other stacks", {-0.4f, 0, 0.4f}, 0}};
    for (const auto& [where, stacks, boxes] : cases) {
        SCOPED_TRACE(where);
        TestWorld world;
        MakeGround();
        const bool isOnTable = boxes > 0 || stacks.size() > 1;
        const float level = isOnTable ? 0.7f : 0;
        if (isOnTable) MakeCrate({0, level / 2, 0}, 25, {1.6f, level, 0.9f});
        for (int i = 0; i < boxes; ++i) MakeCrate({0.5f, level + 0.15f + float(i) * 0.3f, 0}, 2, {0.12f, 0.3f, 0.12f});
        const Vector3 book(0.2f, 0.03f, 0.3f);
        std::vector<Body*> books;
        for (const float place : stacks)
            for (int i = 0; i < 20; ++i) {
                const Vector3 aside(place + std::sin(float(i) * 5) * 0.01f, level, std::cos(float(i) * 3) * 0.01f);
                books.push_back(&MakeCrate(aside + Vector3::Up * (float(i) + 0.5f) * book.y, 1, book));
            }
        world.RunSeconds(5);
        for (size_t i = 0; i < stacks.size(); ++i) {
            const Vector3 top = books[i * 20 + 19]->Position() - Vector3(stacks[i], level, 0);
            EXPECT_NEAR(top.y, 19.5f * book.y, 0.08f);
            EXPECT_LT(top.WithY(0).Length(), 0.05f);
        }
        for (const Body* each : books) EXPECT_TRUE(each->IsSleeping());
    }
}

TEST(Body, FurnitureThrownOnAHeapFallsAsleep) {
    TestWorld world;
    MakeGround();
    std::vector<Body*> tables;
    for (int i = 0; i < 60; ++i) {
        auto& table = GameObject::Create("table");
        table.GetTransform().SetPose({float(i % 3) * 0.9f, 1 + float(i) * 0.4f, float(i % 2) * 0.8f},
                                     Quaternion::Euler(float(i * 37), float(i * 71), float(i * 13)));
        auto add = [&](Vector3 center, Vector3 size) {
            auto& box = table.AddComponent<BoxCollider>();
            box.SetCenter(center);
            box.SetSize(size);
        };
        add({0, 0.7f, 0}, {1.4f, 0.08f, 0.8f});
        for (float x : {-0.6f, 0.6f})
            for (float z : {-0.3f, 0.3f}) add({x, 0.33f, z}, {0.1f, 0.66f, 0.1f});
        tables.push_back(&table.AddComponent<Body>());
        tables.back()->SetMass(i % 7 == 0 ? 300 : 15);
    }
    // Half of such heaps need up to 20 seconds, and hardly any more than a minute.
    EXPECT_TRUE(world.RunUntil(
        [&] { return std::all_of(tables.begin(), tables.end(), [](Body* table) { return table->IsSleeping(); }); },
        90));
}

TEST(Body, PilesComeToRestAndSleep) {
    TestWorld world;
    MakeGround();
    std::vector<Body*> crates;
    for (int i = 0; i < 60; ++i)
        crates.push_back(
            &MakeCrate({float(i % 3) * 0.7f, 1 + float(i) * 0.6f, float(i % 2) * 0.5f}, 5, {1, 0.5f, 0.8f}));
    EXPECT_TRUE(world.RunUntil(
        [&] { return std::all_of(crates.begin(), crates.end(), [](Body* crate) { return crate->IsSleeping(); }); },
        20));
    for (Body* crate : crates) EXPECT_GT(crate->transform.Position().y, 0.2f);
}

// Colliders of animated limbs are moved in the physics world only when something comes near them.
TEST(Body, LimbsAreMetWhereTheyAreHoweverTheyCameThere) {
    TestWorld world;
    Transform& person = GameObject::Create("Person").GetTransform();
    Transform &hips = person.AddChild("Hips", {0, 1, 0}), &arm = hips.AddChild("Arm", {0, 0.5f, 0}),
              &hand = arm.AddChild("Hand", {0, 0, 0.6f});
    for (Transform* each : {&person, &hips, &hand}) {
        each->gameObject.AddComponent<SphereCollider>().SetRadius(0.1f);
        each->gameObject.AddComponent<Body>().SetKinematic(true);
    }
    const auto above = [&] { return Physics().Raycast({hand.Position() + Vector3::Up * 3, Vector3::Down}, 4); };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"he walks",
         [&] {
             person.SetPosition({40, 0, 7});
         }},
        {"he turns",
         [&] {
             person.SetEulerAngles({0, 180, 0});
         }},
        {"the arm is raised",
         [&] {
             arm.SetLocalEulerAngles({-50, 30, 0});
         }},
        {"he grows", [&] { person.SetLocalScale(Vector3::One * 3); }},
        {"the arm is stretched",
         [&] {
             arm.SetLocalPosition({0, 0.5f, 9}), world.Step(0.02);
         }},
    };
    for (const auto& [way, move] : ways) {
        SCOPED_TRACE(way);
        for (int i = 0; i < 5; ++i) {
            arm.SetLocalRotation(arm.LocalRotation());  // as animation does in each frame
            world.Step(0.02);
        }
        const Vector3 before = hand.Position();
        move();
        const RaycastHit hit = above();
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit.collider->Name(), "Hand");
        EXPECT_FALSE(Physics().Raycast({before + Vector3::Up * 0.5f, Vector3::Down}, 1)) << "where it was";
    }

    for (int i = 0; i < 10; ++i) world.Step(0.02);
    EXPECT_TRUE(Physics().Raycast({hand.Position() + Vector3(0.2f, 3, 0), Vector3::Down}, 4))
        << "it is three times as large";

    const Vector3 left = hand.Position();
    person.SetPosition({-60, 0, 0});
    world.Step(0.02);
    const Body &passes = MakeBall(left + Vector3::Up), &lands = MakeBall(hand.Position() + Vector3::Up);
    world.RunSeconds(1);
    EXPECT_LT(passes.Position().y, left.y - 3) << "where the hand was";
    EXPECT_GT(lands.Position().y, hand.Position().y) << "on the hand";

    const Vector3 place = hand.Position();
    person.SetPosition({0, 0, -90});
    hand.GetComponent<Body>()->SetKinematic(false);
    world.Step(0.02);
    EXPECT_LT(Vector3::Distance(hand.Position(), place + Vector3(60, 0, -90)), 0.1f) << "it falls from where it was";
}

TEST(Body, RisesAsFastOutOfTheGroundInSlowMotion) {
    for (const float step : {0.02f, 0.002f}) {
        TestWorld world;
        Time().SetPhysicsStep(step);
        MakeGround();
        const Body& crate = MakeCrate({0, 0.1f, 0});
        float highest = 0;
        for (int i = 0; i < 100; ++i) {
            world.Step(0.02);
            highest = std::max(highest, crate.transform.Position().y);
        }
        EXPECT_LT(highest, 2) << step;
    }
}

}  // namespace
}  // namespace game
