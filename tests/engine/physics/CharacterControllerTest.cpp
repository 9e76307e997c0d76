/*
 * Checks how a CharacterController stands, walks, climbs, slides, rides and gets pushed, by
 * running short scenes and comparing where the character ends up. Each test creates its own
 * TestWorld first, builds a scene from blocks, meshes or bodies, and then steps time forward.
 * Except in the last test, the character is driven by a small component that turns a wished speed
 * plus its own gravity into one controller move per frame. The tests set that speed between steps
 * and read back position, touch flags and recorded hits. Expected values follow from the sizes and
 * speeds in each scene, with small tolerances.
 */
#include <gtest/gtest.h>

#include "engine/math/MathHelpers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Moves its controller in every frame, with gravity, as a player does.
class Walker : public Component {
public:
    Vector3 speed;
    // Flags from the latest Move only, whereas hits keeps growing until a test clears it.
    int touched = 0;
    std::vector<ControllerHit> hits;

    void Update() override {
        // On the ground the fall speed is held at -2 rather than 0, so every move still presses
        // down and finds the floor again. In the air it grows by gravity, and IsGrounded still
        // tells the result of the move before this one.
        fall = controller->IsGrounded() ? -2 : fall - 9.81f * Time().Delta();
        touched = controller->Move((speed + Vector3(0, fall)) * Time().Delta());
    }
    void OnControllerHit(const ControllerHit& hit) override { hits.push_back(hit); }

    // Must be set before the first Update, which uses it without a check; MakeWalker does so.
    Ref<CharacterController> controller;
    float fall = 0;
};

// Makes a walker 1.8 m tall whose feet are at this place.
Walker& MakeWalker(Vector3 feet) {
    auto& object = GameObject::Create("walker");
    object.GetTransform().SetPosition(feet);
    auto& controller = object.AddComponent<CharacterController>();
    // The centre lies at half the height, so the transform's position is at the feet. The tests
    // rely on this when they compare y with a floor's height.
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
    // The near face is at z = 5 - 0.5 = 4.5, so a walker of radius 0.3 must stop at 4.2.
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
    // At 3 m/s the remaining 1.2 m take 0.4 s, so the walker presses against the wall for the rest
    // of this second. Velocity must then be 0 along z, as it tells the movement achieved and not
    // the one asked for.
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().z, 4.5f - 0.3f, 0.03f);
    EXPECT_EQ(walker.touched, Touched::Below | Touched::Sides);
    EXPECT_NEAR(walker.controller->Velocity().z, 0, 0.01f);

    // At a slant, the walker slides along the wall.
    walker.hits.clear();
    walker.speed = {2, 0, 3};
    world.RunSeconds(1);
    EXPECT_NEAR(walker.transform.Position().x, 2, 0.05f);
    EXPECT_NEAR(walker.transform.Position().z, 4.5f - 0.3f, 0.03f);
    // Looks for a hit whose normal points back along z, which leaves out the hits on the ground.
    // Its moveDirection must still point into the wall, although the walker really slides along x.
    const auto wall = std::find_if(walker.hits.begin(), walker.hits.end(),
                                   [](auto& hit) { return std::abs(hit.normal.z + 1) < 0.01f; });
    ASSERT_NE(wall, walker.hits.end());
    EXPECT_GT(wall->moveDirection.z, 0.5f);
    EXPECT_NEAR(wall->point.z, 4.5f, 0.01f);
}

TEST(CharacterController, ClimbsStepsAndSlopesUpToItsLimits) {
    TestWorld world;
    MakeGround();
    // Exactly one of step and slope is above 0 in each case, and that decides which obstacle is
    // built.
    struct Case {
        const char* name;
        float step;   // height of each of ten steps; 0 for a ramp
        float slope;  // slope of the ramp, in degrees
        bool climbs;
    };
    int lane = 0;
    for (const Case& test : {Case{"stairs", 0.3f, 0, true}, Case{"tall steps", 0.45f, 0, false},
                             Case{"slope", 0, 35, true}, Case{"steep slope", 0, 55, false}}) {
        // Walkers and obstacles of earlier cases stay in the world, so each case gets a lane 20 m
        // from the last.
        const float x = float(lane++) * 20;
        // Each block reaches from the ground to its step's height, and its front is 0.4 m behind
        // the one before. With steps of 0.3 m, block 0 starts at z = 2 and is 0.3 m high, and
        // block 9 starts at z = 5.6 and is 3 m high.
        for (int i = 0; test.step > 0 && i < 10; ++i)
            MakeBlock({x, test.step * (i + 1) / 2, 2 + i * 0.4f + 2}, {4, test.step * (i + 1), 4});
        if (test.slope > 0) {
            BoxCollider& ramp = MakeBlock({x, 0, 2}, {4, 0.2f, 12});
            // The negative angle lifts the far end. The ramp turns about its centre at ground
            // height, so its near half lies under the ground and the walker meets the surface just
            // before z = 2.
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
        // Walks down again and must stay on the ground nearly all the way.
        if (test.climbs) {
            walker.speed = {0, 0, -3};
            world.RunSeconds(0.3);
            int airborne = 0;
            // The condition also does the counting, so airborne grows each time it is evaluated
            // while the walker is off the ground.
            world.RunUntil([&] {
                airborne += !walker.controller->IsGrounded();
                return walker.transform.Position().z < -1;
            });
            // The stairs get the looser limit, because each edge on the way down is a small drop.
            EXPECT_LT(airborne, test.slope > 0 ? 50 : 100) << test.name;
            EXPECT_NEAR(walker.transform.Position().y, 0, 0.03f) << test.name;
        }
    }
}

TEST(CharacterController, NeverFallsThroughAFloor) {
    TestWorld world;
    // An uneven floor of triangles, which has no thickness and an edge every metre.
    auto mesh = std::make_shared<Mesh>();
    constexpr int size = 24;
    for (int z = 0; z <= size; ++z)
        for (int x = 0; x <= size; ++x)
            mesh->vertices.push_back(
                {float(x) - size / 2, 0.3f * std::sin(x * 0.9f) * std::cos(z * 0.7f), float(z) - size / 2});
    for (int z = 0; z < size; ++z) {
        for (int x = 0; x < size; ++x) {
            // Corners of one square, with size + 1 = 25 vertices in a row: for x = 2, z = 1 they
            // are 27, 28, 52 and 53. Both triangles have the same winding, so they face the same
            // way.
            const uint32_t a = z * (size + 1) + x, b = a + 1, c = a + size + 1, d = c + 1;
            mesh->triangles.insert(mesh->triangles.end(), {a, c, b, b, c, d});
        }
    }
    GameObject::Create("floor").AddComponent<MeshCollider>().SetMesh(mesh);
    for (float height : {0.4f, 40.0f}) {  // dropped from 40 m, the walker falls almost a metre in each frame
        Walker& walker = MakeWalker({0, height, 0});
        for (int frame = 0; frame < 600; ++frame) {
            const float angle = frame * 0.05f;
            // The path stays on the 24 m floor: the angle grows by 1.5 a second, so x swings
            // within about 3.1 m of the middle and z runs between 0 and 8 m.
            walker.speed = {6 * std::cos(angle * 1.3f), 0, 6 * std::sin(angle)};
            world.Step(1.0 / 30);
            // The floor's lowest possible point is -0.3, so anything below -0.35 has gone through.
            ASSERT_GT(walker.transform.Position().y, -0.35f) << "frame " << frame;
        }
        EXPECT_LT(walker.transform.Position().y, 0.5f);
        DestroyNow(walker.gameObject);
    }
}

TEST(CharacterController, NothingIsPassedAtHighSpeed) {
    TestWorld world;
    // A room with walls, floor and ceiling of 2 cm, crossed many times over within one slow frame.
    constexpr float half = 5, thick = 0.02f;
    // Each pass adds one wall in x, one in z, and the floor (side -1) or the ceiling (side 1). The
    // room reaches from y = 0 to 10.
    for (float side : {-1.0f, 1.0f}) {
        MakeBlock({side * half, half, 0}, {thick, 2 * half, 2 * half});
        MakeBlock({0, half + side * half, 0}, {2 * half, thick, 2 * half});
        MakeBlock({0, half, side * half}, {2 * half, 2 * half, thick});
    }
    auto sheet = std::make_shared<Mesh>();  // a sheet without thickness that lies across the room
    sheet->vertices = {{-9, 0, -9}, {9, 0, -9}, {-9, 0, 9}, {9, 0, 9}};
    sheet->triangles = {0, 2, 1, 1, 2, 3};
    auto& slide = GameObject::Create("slide").AddComponent<MeshCollider>();
    slide.SetMesh(sheet);
    slide.transform.SetPose({0, 1, 0}, Quaternion::Euler(25, 40, 0));

    for (float frame : {0.1f, 0.02f}) {
        Walker& walker = MakeWalker({0, 6, 0});
        for (int i = 0; i < 300; ++i) {
            // Moves up, down and to all sides at 100 m/s.
            const float angle = float(i) * 2.4f, rise = float(i % 3 - 1) * 0.8f;
            walker.controller->Move(Vector3(std::cos(angle), rise, std::sin(angle)) * (100 * frame));
            world.Step(frame);
            const Vector3 feet = walker.transform.Position();
            ASSERT_LT(std::max(std::abs(feet.x), std::abs(feet.z)), half) << "move " << i;
            ASSERT_GT(feet.y, -0.01f) << "move " << i;
            // The feet can't get higher than 10 - 1.8 = 8.2 under the ceiling, so 8.3 leaves only
            // a small margin.
            ASSERT_LT(feet.y, 2 * half - 1.7f) << "move " << i;
            // The walker starts above the tilted sheet. In the sheet's own space the middle of the
            // body must keep a positive y, or it has changed sides.
            ASSERT_GT((slide.transform.InverseTransformPoint(feet + Vector3(0, 0.9f))).y, 0) << "move " << i;
        }
        DestroyNow(walker.gameObject);
    }
}

TEST(CharacterController, CeilingsStopItAndItsClimbing) {
    TestWorld world;
    MakeGround();
    MakeBlock({0, 2.5f, 0}, {4, 1, 100});  // 2 m above the ground
    Walker& walker = MakeWalker({0, 0, 0});
    world.RunSeconds(0.2);
    EXPECT_EQ(walker.controller->Move({0, 5, 0}), Touched::Above);
    EXPECT_NEAR(walker.transform.Position().y, 2 - 1.8f, 0.05f);
    // Velocity times the frame's length gives back the distance really moved, 0.2 m, and not the 5
    // m asked for.
    EXPECT_NEAR(walker.controller->Velocity().y * Time().Delta(), 2 - 1.8f, 0.05f);
    // Under this ceiling a standing walker has no room above a step of 28 cm, but a crouching one has.
    MakeBlock({0, 0.14f, 10}, {4, 0.28f, 10});
    walker.speed = {0, 0, 4};
    world.RunSeconds(2);
    EXPECT_LT(walker.transform.Position().z, 4.9f);
    EXPECT_LT(walker.transform.Position().y, 2 - 1.8f);
    walker.controller->SetHeight(1.2f);
    // Half of the new height, which keeps the feet at the transform's position.
    walker.controller->SetCenter({0, 0.6f, 0});
    world.RunSeconds(1);
    EXPECT_GT(walker.transform.Position().z, 7);
    EXPECT_NEAR(walker.transform.Position().y, 0.28f, 0.03f);
}

// Moves a kinematic body there and back.
class Shuttle : public Component {
public:
    Vector3 way;
    float seconds = 2;  // one way

    void Start() override { start = transform.Position(); }
    void PhysicsStep() override {
        // The place follows from the world's clock and not from when the shuttle was made. With 2
        // s one way, part is 0.5 after 1 s, 1 after 2 s and 0.5 again after 3 s.
        const float part = Math::PingPong(float(Time().Now()) / seconds, 1);
        GetComponent<Body>()->MoveTo(start + way * part);
    }

private:
    Vector3 start;
};

TEST(CharacterController, LiftsCarryItAndWallsPushIt) {
    TestWorld world;
    MakeGround();
    auto makeShuttle = [](Vector3 center, Vector3 size, Vector3 way) -> Shuttle& {
        Body& body = MakeCrate(center, 1, size);
        body.SetKinematic(true);
        auto& shuttle = body.gameObject.AddComponent<Shuttle>();
        shuttle.way = way;
        return shuttle;
    };
    Shuttle& lift = makeShuttle({0, 0.1f, 0}, {2, 0.2f, 2}, {0, 2, 0});  // 1 m/s up and down
    Walker& rider = MakeWalker({0, 0.2f, 0});
    int airborne = 0;
    // These 480 steps take 8 s, two full cycles of 4 s, so the wall made afterwards begins in the
    // same phase as the lift did.
    for (int i = 0; i < 480; ++i) {
        world.Step(1.0 / 60);
        airborne += !rider.controller->IsGrounded();
        ASSERT_NEAR(rider.transform.Position().y, lift.transform.Position().y + 0.1f, 0.08f) << i;
    }
    EXPECT_LT(airborne, 20);

    // A wall that comes at 4 m/s pushes a bystander along, and never into the ground.
    Shuttle& wall = makeShuttle({10, 1.5f, 0}, {0.2f, 3, 4}, {8, 0, 0});
    Walker& bystander = MakeWalker({13, 0, 0});
    for (int i = 0; i < 120; ++i) {
        world.Step(1.0 / 60);
        ASSERT_GT(bystander.transform.Position().x, wall.transform.Position().x) << i;
        ASSERT_GT(bystander.transform.Position().y, -0.03f) << i;
    }
    // After 2 s the wall's centre has gone from 10 to 18, so a bystander who started at 13 must
    // have been carried along.
    EXPECT_GT(bystander.transform.Position().x, 17.5f);
    // A bystander between this wall and a fixed one can't get away, but must stay above the ground.
    MakeBlock({15, 1.5f, 0}, {0.2f, 3, 4});
    // The controller is off while the transform is set, and then goes on from the new place.
    bystander.controller->SetEnabled(false);
    bystander.transform.SetPosition({14, 0, 0});
    bystander.controller->SetEnabled(true);
    for (int i = 0; i < 480; ++i) {
        world.Step(1.0 / 60);
        ASSERT_GT(bystander.transform.Position().y, -0.03f) << i;
        ASSERT_LT(bystander.transform.Position().Length(), 40) << i;
    }
}

TEST(CharacterController, MovingFloorsTakeItAlongAndAreNotStopped) {
    TestWorld world;
    MakeGround();
    constexpr float speed = 30;  // degrees a second
    Body& table = MakeCrate({0, 0.6f, 0}, 200, {4, 0.2f, 10});
    table.gameObject.AddComponent<MovingFloor>();
    table.gameObject.AddComponent<HingeJoint>([](HingeJoint& hinge) {
        hinge.axis = Vector3::Up;
        hinge.useMotor = true;
        hinge.motor = {speed, 20000};
    });
    Walker &rider = MakeWalker({1.5f, 0.7f, 0}), &bystander = MakeWalker({4, 0, 0});
    world.RunSeconds(1);
    // The rider's place in the table's own space, which stays the same as long as he is carried
    // round with it.
    const Vector3 place = table.transform.InverseTransformPoint(rider.transform.Position());
    const float ahead = rider.transform.EulerAngles().y - table.transform.EulerAngles().y;
    for (int i = 0; i < 600; ++i) {
        if (i == 100) rider.controller->Move({0, 1, 0});  // in the air, the rider stays above his place
        world.Step(1.0 / 60);
        const Vector3 now = table.transform.InverseTransformPoint(rider.transform.Position());
        ASSERT_LT(Vector3::Distance(now.WithY(0), place.WithY(0)), 0.02f) << i;
        // Yaw angles may wrap at a full turn, so the plain difference can jump by 360 degrees;
        // DeltaAngle takes such values as equal.
        ASSERT_NEAR(Math::DeltaAngle(ahead, rider.transform.EulerAngles().y - table.transform.EulerAngles().y), 0,
                    0.5f);
        ASSERT_GT(bystander.transform.Position().y, -0.03f) << i;
    }
    // Neither the rider's weight nor the bystander in the way may slow the motor.
    EXPECT_NEAR(table.AngularVelocity().y * RadiansToDegrees, speed, 1);
    EXPECT_GT(bystander.transform.Position().Length(), 4.5f) << "the table has not pushed him aside";
    EXPECT_LT(bystander.transform.Position().Length(), 7);

    // Once he has stepped down, he stays where he is.
    rider.controller->SetEnabled(false);
    rider.transform.SetPosition({20, 0, 0});
    rider.controller->SetEnabled(true);
    world.RunSeconds(1);
    EXPECT_NEAR(rider.transform.Position().x, 20, 0.01f);
}

TEST(CharacterController, TwoInOneSpotStepApartAndMayStandOnEachOther) {
    TestWorld world;
    MakeGround();
    const Walker &one = MakeWalker({0, 0, 0}), &other = MakeWalker({0, 0, 0}), &above = MakeWalker({5, 2.5f, 0});
    MakeWalker({5, 0, 0});
    float highest = 0;
    for (int i = 0; i < 120; ++i) {
        world.Step(1.0 / 60);
        // Takes the highest point over all steps, so that neither may climb the other even for a
        // moment while they part. Afterwards they must be at least two radii, 0.6 m, apart.
        highest = std::max({highest, one.transform.Position().y, other.transform.Position().y});
    }
    EXPECT_LT(highest, 0.1f);
    EXPECT_GT(Vector3::Distance(one.transform.Position(), other.transform.Position()), 0.6f);
    EXPECT_NEAR(above.transform.Position().y, 1.85f, 0.1f);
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

    // The controller stops bodies only while it detects collisions.
    for (bool detects : {true, false}) {
        Body& ball = MakeBall({0, 1, -3}, 0.2f);
        ball.SetUsesGravity(false);
        ball.SetVelocity({0, 0, 8});
        walker.controller->SetDetectsCollisions(detects);
        walker.speed = {};
        world.RunSeconds(1.5);
        // A ball that was stopped is still behind the walker, and one that was let through is past
        // him.
        EXPECT_EQ(ball.transform.Position().z < walker.transform.Position().z, detects);
        DestroyNow(ball.gameObject);
    }
}

// The plate is as high as the floor of a truck, and would press the walker into the ground when it gets out of it.
TEST(CharacterController, IsNotPushedByBodiesWhileItDetectsNoCollisions) {
    TestWorld world;
    MakeGround();
    Walker& walker = MakeWalker({0, 0, 0});
    Body& plate = MakeCrate({0.1f, 1, 5}, 1000, {3, 0.4f, 4});
    plate.SetUsesGravity(false);
    walker.controller->SetDetectsCollisions(false);
    plate.SetVelocity({0, 0, -5});
    // The plate spans heights of 0.8 to 1.2 m and stops with the walker inside it. Switching
    // detection on again must bring him out sideways, without lifting him or pressing him down.
    world.RunUntil([&] { return plate.transform.Position().z < 0.2f; });
    plate.SetVelocity({});
    world.RunSeconds(1);
    EXPECT_LT(walker.transform.Position().Length(), 0.05f);
    walker.controller->SetDetectsCollisions(true);
    world.RunSeconds(1);
    const Vector3 place = walker.transform.Position();
    EXPECT_NEAR(place.y, 0, 0.05f);
    EXPECT_GT((place - plate.transform.Position()).WithY(0).Length(), 1.5f) << "it is still inside";
    EXPECT_LT(place.Length(), 5);
}

TEST(CharacterController, GoesElsewhereWhileSwitchedOff) {
    TestWorld world;
    MakeGround();
    Walker& walker = MakeWalker({0, 0, 0});
    // A collider on a child object does not stop the walker.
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
    // The controller is a collider itself, and a ray must find it where the walker is now.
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
    // The upward 9 in the speed must have no effect: the time is that of a free fall from rest
    // over 2 m, about 0.64 s or 38 frames.
    EXPECT_NEAR(frames / 60.0f, std::sqrt(2 * 2 / 9.81f), 0.06f);
    // No centre or height is set here, unlike in MakeWalker, and the object's origin comes to rest
    // 1 m above the ground.
    EXPECT_NEAR(object.GetTransform().Position().y, 1, 0.03f);
}

}  // namespace
}  // namespace game
