#include <gtest/gtest.h>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Walks with gravity, as a player does, frame by frame.
class Walker : public Component {
public:
    Vector3 speed;
    int touched = 0;
    std::vector<ControllerHit> hits;

    void Update() override {
        fall = controller->IsGrounded() ? -2 : fall - 9.81f * Time().Delta();
        touched = controller->Move((speed + Vector3(0, fall)) * Time().Delta());
    }
    void OnControllerHit(const ControllerHit& hit) override { hits.push_back(hit); }

    Ref<CharacterController> controller;
    float fall = 0;
};

// Stands with its feet at this place.
Walker& MakeWalker(Vector3 feet) {
    auto& object = GameObject::Create("walker");
    object.GetTransform().SetPosition(feet);
    auto& controller = object.AddComponent<CharacterController>();
    controller.SetCenter({0, 0.9f, 0});
    controller.SetHeight(1.8f);
    controller.SetRadius(0.3f);
    auto& walker = object.AddComponent<Walker>();
    walker.controller = controller;
    return walker;
}

TEST(CharacterController, StandsWalksAndStopsAtWalls) {
    TestWorld world;
    MakeGround();
    MakeBlock({0, 1, 5}, {10, 2, 1});
    Walker& walker = MakeWalker({0, 0.5f, 0});
    world.RunSeconds(1);
    EXPECT_TRUE(walker.controller->IsGrounded());
    EXPECT_EQ(walker.touched, Touched::Below);
    EXPECT_NEAR(walker.transform.Position().y, 0, 0.03f);
    walker.speed = {0, 0, 3};
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().z, 3, 0.05f);
    EXPECT_NEAR(walker.controller->Velocity().z, 3, 0.01f);
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().z, 4.5f - 0.3f, 0.03f);
    EXPECT_EQ(walker.touched, Touched::Below | Touched::Sides);
    EXPECT_NEAR(walker.controller->Velocity().z, 0, 0.01f);

    // At a slant it slides along the wall.
    walker.hits.clear();
    walker.speed = {2, 0, 3};
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().x, 2, 0.05f);
    EXPECT_NEAR(walker.transform.Position().z, 4.5f - 0.3f, 0.03f);
    const auto wall = std::find_if(walker.hits.begin(), walker.hits.end(),
                                   [](auto& hit) { return std::abs(hit.normal.z + 1) < 0.01f; });
    ASSERT_NE(wall, walker.hits.end());
    EXPECT_GT(wall->moveDirection.z, 0.5f);
    EXPECT_NEAR(wall->point.z, 4.5f, 0.01f);
}

TEST(CharacterController, ClimbsStepsAndSlopesUpToItsLimits) {
    TestWorld world;
    MakeGround();
    struct Case {
        const char* name;
        float step;   // height of each of ten steps, or 0 for
        float slope;  // a ramp of so many degrees
        bool climbs;
    };
    int lane = 0;
    for (const Case& test : {Case{"stairs", 0.3f, 0, true}, Case{"tall steps", 0.45f, 0, false},
                             Case{"slope", 0, 35, true}, Case{"steep slope", 0, 55, false}}) {
        const float x = float(lane++) * 20;
        for (int i = 0; test.step > 0 && i < 10; ++i)
            MakeBlock({x, test.step * (i + 1) / 2, 2 + i * 0.4f + 2}, {4, test.step * (i + 1), 4});
        if (test.slope > 0) {
            BoxCollider& ramp = MakeBlock({x, 0, 2}, {4, 0.2f, 12});
            ramp.transform.SetEulerAngles({-test.slope, 0, 0});
        }
        Walker& walker = MakeWalker({x, 0.02f, -2});
        walker.speed = {0, 0, 3};
        world.RunSeconds(2.5);
        if (test.climbs)
            EXPECT_GT(walker.transform.Position().y, 1.5f) << test.name;
        else
            EXPECT_LT(walker.transform.Position().y, 0.3f) << test.name;
        EXPECT_NEAR(walker.transform.Position().x, x, 0.1f) << test.name;
        // And down again, on the ground all the way.
        if (test.climbs) {
            walker.speed = {0, 0, -3};
            world.RunSeconds(0.3);
            int airborne = 0;
            world.RunUntil([&] {
                airborne += !walker.controller->IsGrounded();
                return walker.transform.Position().z < -1;
            });
            EXPECT_LT(airborne, test.slope > 0 ? 50 : 100) << test.name;
            EXPECT_NEAR(walker.transform.Position().y, 0, 0.03f) << test.name;
        }
    }
}

TEST(CharacterController, NeverFallsThroughAFloor) {
    TestWorld world;
    // A floor of triangles without thickness, uneven, with edges everywhere.
    auto mesh = std::make_shared<Mesh>();
    constexpr int size = 24;
    for (int z = 0; z <= size; ++z)
        for (int x = 0; x <= size; ++x)
            mesh->vertices.push_back(
                {float(x) - size / 2, 0.3f * std::sin(x * 0.9f) * std::cos(z * 0.7f), float(z) - size / 2});
    for (int z = 0; z < size; ++z) {
        for (int x = 0; x < size; ++x) {
            const uint32_t a = z * (size + 1) + x, b = a + 1, c = a + size + 1, d = c + 1;
            mesh->triangles.insert(mesh->triangles.end(), {a, c, b, b, c, d});
        }
    }
    GameObject::Create("floor").AddComponent<MeshCollider>().SetMesh(mesh);
    for (float height : {0.4f, 40.0f}) {  // from 40 m it arrives with almost a metre a frame
        Walker& walker = MakeWalker({0, height, 0});
        for (int frame = 0; frame < 600; ++frame) {
            const float angle = frame * 0.05f;
            walker.speed = {6 * std::cos(angle * 1.3f), 0, 6 * std::sin(angle)};
            world.Step(1.0 / 30);
            ASSERT_GT(walker.transform.Position().y, -0.35f) << "frame " << frame;
        }
        EXPECT_LT(walker.transform.Position().y, 0.5f);
        DestroyNow(walker.gameObject);
    }
}

TEST(CharacterController, PushesNothingButReportsIt) {
    TestWorld world;
    MakeGround();
    Body& crate = MakeCrate({0, 0.5f, 2}, 1);
    Walker& walker = MakeWalker({0, 0, 0});
    world.RunSeconds(1);
    walker.speed = {0, 0, 2};
    world.RunSeconds(2);
    EXPECT_NEAR(crate.transform.Position().z, 2, 0.02f);
    EXPECT_TRUE(std::any_of(walker.hits.begin(), walker.hits.end(), [&](auto& hit) { return hit.body == &crate; }));

    // Bodies are stopped by it, unless it lets them pass.
    for (bool detects : {true, false}) {
        Body& ball = MakeBall({0, 1, -3}, 0.2f);
        ball.SetUsesGravity(false);
        ball.SetVelocity({0, 0, 8});
        walker.controller->SetDetectsCollisions(detects);
        walker.speed = {};
        world.RunSeconds(1.5);
        EXPECT_EQ(ball.transform.Position().z < walker.transform.Position().z, detects);
        DestroyNow(ball.gameObject);
    }
}

TEST(CharacterController, GoesElsewhereWhileSwitchedOff) {
    TestWorld world;
    MakeGround();
    Walker& walker = MakeWalker({0, 0, 0});
    // What it carries does not stop it.
    auto& bag = GameObject::Create("bag", &walker.transform);
    bag.GetTransform().SetLocalPosition({0, 1, 0.4f});
    bag.AddComponent<BoxCollider>();
    world.RunSeconds(0.5);
    walker.controller->SetEnabled(false);
    walker.transform.SetPosition({100, 0.1f, 0});
    EXPECT_EQ(walker.controller->Move({5, 0, 0}), 0);
    EXPECT_EQ(walker.transform.Position().x, 100);
    walker.controller->SetEnabled(true);
    walker.speed = {0, 0, 4};
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().x, 100, 0.01f);
    EXPECT_NEAR(walker.transform.Position().z, 4, 0.1f);
    EXPECT_EQ(Physics().Raycast({{100, 5, 4}, Vector3::Down}).collider, walker.controller);
}

TEST(CharacterController, SimpleMoveFallsByItself) {
    TestWorld world;
    MakeGround();
    auto& object = GameObject::Create("walker");
    object.GetTransform().SetPosition({0, 3, 0});
    auto& controller = object.AddComponent<CharacterController>();
    int frames = 0;
    while (!controller.SimpleMove({1, 9, 0}) && ++frames < 200) world.Step(1.0 / 60);
    EXPECT_NEAR(frames / 60.0f, std::sqrt(2 * 2 / 9.81f), 0.06f);
    EXPECT_NEAR(object.GetTransform().Position().y, 1, 0.03f);
}

}  // namespace
}  // namespace game
