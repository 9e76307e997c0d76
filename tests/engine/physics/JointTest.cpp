#include <gtest/gtest.h>

#include "engine/physics/CharacterJoint.h"
#include "engine/physics/ConfigurableJoint.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/Rope.h"
#include "engine/physics/SpringJoint.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"

namespace game {
namespace {

class BreakListener : public Component {
public:
    int breaks = 0;
    float force = 0;
    void OnJointBreak(float newForce) override {
        ++breaks;
        force = newForce;
    }
};

TEST(Joint, FixedHoldsBodiesTogetherUntilItBreaks) {
    TestWorld world;
    Body& shelf = MakeCrate({0, 5, 0}, 10);
    shelf.gameObject.AddComponent<FixedJoint>();  // holds the shelf in its place in the world
    Body& box = MakeCrate({0.9f, 5.9f, 0}, 2);    // overlaps the shelf, as bodies that a joint connects do not collide
    auto& joint = box.gameObject.AddComponent<FixedJoint>();
    joint.Connect(&shelf);
    auto& listener = box.gameObject.AddComponent<BreakListener>();
    world.RunSeconds(2);
    EXPECT_NEAR(Vector3::Distance(shelf.transform.Position(), {0, 5, 0}), 0, 0.01f);
    EXPECT_NEAR(Vector3::Distance(box.transform.Position(), {0.9f, 5.9f, 0}), 0, 0.02f);
    EXPECT_NEAR(Vector3::Angle(box.transform.Up(), Vector3::Up), 0, 1);

    joint.breakForce = 50;
    world.RunSeconds(1);
    EXPECT_EQ(listener.breaks, 0) << "it carries 20 N";
    for (int i = 0; i < 3 && listener.breaks == 0; ++i) {
        box.AddForce({0, 100, 0});
        world.Step(0.02);
    }
    EXPECT_EQ(listener.breaks, 1);
    EXPECT_GT(listener.force, 50);
    EXPECT_EQ(box.GetComponent<FixedJoint>(), nullptr);
    world.RunSeconds(1);
    EXPECT_GT(Vector3::Distance(box.transform.Position(), {0.9f, 5.9f, 0}), 1);
}

TEST(Joint, BodiesThatSleepFollowAKinematicOne) {
    for (const bool reverse : {false, true}) {
        TestWorld world;
        Body &tractor = MakeCrate({0, 5, 0}, 10), &load = MakeCrate({3, 5, 0}, 1);
        tractor.SetKinematic(true);
        load.SetUsesGravity(false);
        (reverse ? load : tractor).gameObject.AddComponent<FixedJoint>().Connect(reverse ? &tractor : &load);
        world.RunSeconds(5);
        EXPECT_TRUE(load.IsSleeping());
        for (int i = 1; i <= 50; ++i) {
            tractor.transform.SetPosition({0, 5, 0.1f * float(i)});
            world.Step(0.02);
        }
        EXPECT_GT(load.transform.Position().z, 4);
    }
}

TEST(Joint, HingeTurnsWithinItsLimits) {
    TestWorld world;
    // A door 1 m wide that hangs on its left edge.
    Body& door = MakeCrate({0.5f, 1, 0}, 10, {1, 2, 0.1f});
    auto& hinge = door.gameObject.AddComponent<HingeJoint>([](HingeJoint& joint) {
        joint.axis = Vector3::Up;
        joint.anchor = {-0.5f, 0, 0};
    });
    hinge.useLimits = true;
    hinge.limits = {-10, 60, 0};
    auto push = [&](float force, double seconds) {
        for (double t = 0; t < seconds; t += 0.02) {
            door.AddForceAt(door.transform.Forward() * force, door.transform.TransformPoint({0.5f, 0, 0}));
            world.Step(0.02);
        }
    };
    push(-20, 3);
    EXPECT_NEAR(hinge.Angle(), 60, 2);
    EXPECT_NEAR(door.transform.EulerAngles().y, 60, 2);
    EXPECT_NEAR(Vector3::Distance(door.transform.TransformPoint({-0.5f, 0, 0}), {0, 1, 0}), 0, 0.02f);
    push(20, 3);
    EXPECT_NEAR(hinge.Angle(), -10, 2);

    hinge.useSpring = true;
    hinge.spring = {500, 100, 30};
    world.RunSeconds(4);
    EXPECT_NEAR(hinge.Angle(), 30, 1);
    ASSERT_TRUE(door.IsSleeping());
    hinge.spring.targetPosition = 0;
    world.RunSeconds(4);
    EXPECT_NEAR(hinge.Angle(), 0, 1) << "a change wakes the door";
    ASSERT_TRUE(door.IsSleeping());
    hinge.autoConnectedAnchor = false;
    hinge.connectedAnchor.y += 0.5f;
    world.RunSeconds(4);
    EXPECT_NEAR(door.transform.Position().y, 1.5f, 0.02f) << "a new anchor wakes it too";

    hinge.useLimits = false;
    hinge.useMotor = true;
    hinge.motor = {90, 1000};
    world.RunSeconds(1);
    EXPECT_NEAR(door.AngularVelocity().y, Pi / 2, 0.05f);
}

TEST(Joint, MotorsLiftWhatTheyCanAndStopAtTheLimit) {
    TestWorld world;
    struct Case {
        const char* name;
        float speed, force;      // of the motor
        float after1s, after4s;  // degrees above level
    };
    // An arm of 10 kg that is level at first. Its weight turns it with 49 Nm.
    for (const Case& test : {Case{"strong", 20, 100, 20, 45}, Case{"holds still", 0, 100, 0, 0},
                             Case{"too weak", 20, 30, -30, -30}, Case{"lowers", -10, 100, -10, -30}}) {
        Body& arm = MakeCrate({0.5f, 0, 0}, 10, {1, 0.1f, 0.1f});
        auto& hinge = arm.gameObject.AddComponent<HingeJoint>([](HingeJoint& joint) {
            joint.axis = Vector3::Forward;
            joint.anchor = {-0.5f, 0, 0};
        });
        hinge.useLimits = true;
        hinge.limits = {-30, 45, 0};
        hinge.useMotor = true;
        hinge.motor = {test.speed, test.force};
        world.RunSeconds(1);
        EXPECT_NEAR(hinge.Angle(), test.after1s, 2) << test.name;
        world.RunSeconds(3);
        EXPECT_NEAR(hinge.Angle(), test.after4s, 2) << test.name;
        DestroyNow(arm.gameObject);
    }
}

TEST(Joint, BreaksByForceOrByBending) {
    TestWorld world;
    struct Case {
        float breakForce, breakTorque;
        Vector3 push;  // newtons at the free end of a beam of 4 kg and 1 m that sticks out of a wall
        bool breaks;
    };
    // At rest the wall carries 39 N and, at the root of the beam, 20 Nm.
    for (const Case& test : {Case{60, INFINITY, {0, 0, 0}, false}, Case{30, INFINITY, {0, 0, 0}, true},
                             Case{INFINITY, 15, {0, 0, 0}, true}, Case{INFINITY, 60, {0, 0, 0}, false},
                             Case{INFINITY, 60, {0, -100, 0}, true}, Case{INFINITY, 60, {300, 0, 0}, false},
                             Case{200, INFINITY, {300, 0, 0}, true}}) {
        Body& beam = MakeCrate({0.5f, 5, 0}, 4, {1, 0.1f, 0.1f});
        auto& joint = beam.gameObject.AddComponent<FixedJoint>();
        joint.anchor = {-0.5f, 0, 0};
        joint.breakForce = test.breakForce;
        joint.breakTorque = test.breakTorque;
        auto& listener = beam.gameObject.AddComponent<BreakListener>();
        for (int i = 0; i < 50 && listener.breaks == 0; ++i) {
            beam.AddForceAt(test.push, beam.transform.TransformPoint({0.5f, 0, 0}));
            world.Step(0.02);
        }
        EXPECT_EQ(listener.breaks, test.breaks) << test.breakForce << " " << test.breakTorque << " " << test.push.x;
        DestroyNow(beam.gameObject);
    }
}

TEST(Joint, LimbsSwingAndTwistWithinTheirLimits) {
    TestWorld world;
    struct Case {
        const char* name;
        Vector3 torque;
        float most;  // degrees away from straight
    };
    // The arm points along x from the shoulder at the origin; it twists about x and swings about y and z.
    for (const Case& test : {Case{"swing 1", {0, 1, 0}, 30}, Case{"swing 2", {0, 0, -1}, 50},
                             Case{"twist up", {1, 0, 0}, 70}, Case{"twist down", {-1, 0, 0}, 20}}) {
        Body& arm = MakeCrate({0.5f, 0, 0}, 2, {1, 0.2f, 0.2f});
        arm.SetUsesGravity(false);
        auto& joint = arm.gameObject.AddComponent<CharacterJoint>([](CharacterJoint& made) {
            made.anchor = {-0.5f, 0, 0};
        });
        joint.swing1Limit = 30;
        joint.swing2Limit = 50;
        for (int i = 0; i < 150; ++i) {
            arm.AddTorque(test.torque * 3);
            world.Step(0.02);
        }
        EXPECT_NEAR(Quaternion::Angle(arm.transform.Rotation(), Quaternion::Identity), test.most, 4) << test.name;
        EXPECT_NEAR(Vector3::Distance(arm.transform.TransformPoint({-0.5f, 0, 0}), Vector3::Zero), 0, 0.02f)
            << test.name;
        DestroyNow(arm.gameObject);
    }
}

TEST(Joint, RagdollsFallAndComeToRest) {
    TestWorld world;
    MakeGround();
    auto limb = [](Body* above, Vector3 center, Vector3 size, Vector3 joint, float mass) -> Body& {
        Body& body = MakeCrate(center, mass, size);
        if (!above) return body;
        body.transform.SetParent(&above->transform);
        auto& made = body.gameObject.AddComponent<CharacterJoint>(
            [&](CharacterJoint& made) { made.anchor = body.transform.InverseTransformPoint(joint); });
        made.Connect(above);
        return body;
    };
    Body& hips = limb(nullptr, {0, 3, 0}, {0.35f, 0.3f, 0.2f}, {}, 12);
    Body& chest = limb(&hips, {0, 3.4f, 0}, {0.4f, 0.45f, 0.25f}, {0, 3.16f, 0}, 15);
    std::vector<Body*> all{&hips, &chest, &limb(&chest, {0, 3.8f, 0}, {0.2f, 0.25f, 0.2f}, {0, 3.65f, 0}, 5)};
    std::vector<std::pair<Body*, Vector3>> tips;
    for (float side : {-1.0f, 1.0f}) {
        Body& upperArm = limb(&chest, {side * 0.4f, 3.55f, 0}, {0.3f, 0.1f, 0.1f}, {side * 0.24f, 3.55f, 0}, 2);
        Body& lowerArm = limb(&upperArm, {side * 0.72f, 3.55f, 0}, {0.3f, 0.1f, 0.1f}, {side * 0.56f, 3.55f, 0}, 1.5f);
        Body& thigh = limb(&hips, {side * 0.1f, 2.6f, 0}, {0.14f, 0.45f, 0.14f}, {side * 0.1f, 2.84f, 0}, 7);
        Body& shin = limb(&thigh, {side * 0.1f, 2.12f, 0}, {0.12f, 0.45f, 0.12f}, {side * 0.1f, 2.36f, 0}, 4);
        all.insert(all.end(), {&upperArm, &lowerArm, &thigh, &shin});
    }
    EXPECT_TRUE(world.RunUntil(
        [&] { return std::all_of(all.begin(), all.end(), [](Body* body) { return body->IsSleeping(); }); }, 12));
    for (Body* body : all) {
        EXPECT_GT(body->transform.Position().y, 0);
        auto* joint = body->GetComponent<CharacterJoint>();
        if (!joint) continue;
        const Vector3 own = body->transform.TransformPoint(joint->anchor),
                      partner = joint->ConnectedBody()->transform.TransformPoint(joint->connectedAnchor);
        EXPECT_NEAR(Vector3::Distance(own, partner), 0, 0.03f);
    }
}

// Joints that pull torn limbs back too fast would fling them ever faster.
TEST(Joint, TornLimbsCalmDown) {
    TestWorld world;
    std::vector<Body*> limbs;
    for (int i = 0; i < 5; ++i) {
        Body& limb = MakeCrate({0, 100 + 0.4f * float(i), 0}, 5, {0.1f, 0.4f, 0.1f});
        limb.SetUsesGravity(false);
        limb.SetAngularDrag(0.6f);
        limb.SetMaxAngularSpeed(40);
        if (i > 0)
            limb.gameObject
                .AddComponent<CharacterJoint>([](CharacterJoint& joint) {
                    joint.anchor = {0, -0.5f, 0};
                    joint.projection = true;
                })
                .Connect(limbs.back());
        limbs.push_back(&limb);
    }
    world.Step(0.02);
    for (int i = 0; i < 5; ++i) limbs[i]->SetVelocity({i % 2 ? 150.0f : -150.0f, 0, 40.0f * float(i)});
    world.RunSeconds(20);
    float fastest = 0;
    for (const Body* limb : limbs) fastest = std::max(fastest, (limb->Velocity() - limbs[2]->Velocity()).Length());
    EXPECT_LT(fastest, 30);
}

TEST(Joint, LimbsStayCalmWhenSlowMotionEnds) {
    TestWorld world;
    Time().SetPhysicsStep(0.002f);
    std::vector<Body*> limbs;
    for (int i = 0; i < 5; ++i) {
        Body& limb = MakeCrate({0, 100 + 0.4f * float(i), 0}, 5, {0.1f, 0.4f, 0.1f});
        limb.SetUsesGravity(false);
        if (i > 0)
            limb.gameObject
                .AddComponent<CharacterJoint>([](CharacterJoint& joint) {
                    joint.anchor = {0, -0.5f, 0};
                    joint.projection = true;
                })
                .Connect(limbs.back());
        limbs.push_back(&limb);
    }
    limbs.back()->SetVelocity({1, 0, 0});
    world.RunSeconds(0.1);
    Time().SetPhysicsStep(0.02f);
    world.RunSeconds(2);
    for (const Body* limb : limbs) EXPECT_LT(limb->Velocity().Length(), 1.5f);
}

TEST(Joint, TrailerIsPulledToTheHitch) {
    TestWorld world;
    Body& car = MakeCrate({0, 0, 0}, 1200, {2, 1, 4});
    car.SetKinematic(true);
    Body& trailer = MakeCrate({0.3f, 0, -5}, 600, {2, 1, 4});
    trailer.SetUsesGravity(false);
    // The joint's limits are measured from the pose in which the trailer was connected. For that moment it is turned
    // like the car.
    const Quaternion slanted = Quaternion::Euler(0, 5, 0);
    auto& joint = trailer.gameObject.AddComponent<ConfigurableJoint>();
    joint.autoConnectedAnchor = false;
    joint.anchor = {0, 0, 2.2f};
    joint.connectedAnchor = {0, 0, -2.2f};
    joint.Connect(&car);
    trailer.transform.SetRotation(slanted);
    joint.axis = Vector3::Up;
    joint.xMotion = joint.zMotion = JointMotion::Locked;
    joint.yMotion = joint.angularXMotion = joint.angularYMotion = joint.angularZMotion = JointMotion::Limited;
    joint.lowAngularXLimit = -100;
    joint.highAngularXLimit = 100;
    joint.angularYLimit = 20;
    joint.angularZLimit = 13;
    joint.linearLimitSpring = 1e7f;
    auto gap = [&] {
        return Vector3::Distance(trailer.transform.TransformPoint(joint.anchor),
                                 car.transform.TransformPoint(joint.connectedAnchor));
    };
    joint.linearLimit = gap();
    for (int i = 0; i < 200; ++i) {
        joint.linearLimit = joint.linearLimit < 0.01f ? 0 : joint.linearLimit * 0.96f;
        world.Step(0.02);
    }
    EXPECT_NEAR(gap(), 0, 0.02f);
    for (int i = 0; i < 100; ++i) {
        car.MoveTo({0, 0, i * 0.1f});
        world.Step(0.02);
    }
    EXPECT_NEAR(gap(), 0, 0.1f);
}

TEST(Joint, SpringsPullUntilTheDistanceFits) {
    TestWorld world;
    Body& ball = MakeBall({0, 0, 0}, 0.2f, 2);
    auto& spring = ball.gameObject.AddComponent<SpringJoint>();
    spring.spring = 100;
    spring.damper = 10;
    world.RunSeconds(5);
    EXPECT_NEAR(ball.transform.Position().y, -2 * 9.81f / 100, 0.01f);
    spring.maxDistance = 1;
    world.RunSeconds(5);
    EXPECT_NEAR(ball.transform.Position().y, -1 - 2 * 9.81f / 100, 0.02f);
}

TEST(Joint, CopiesHoldTheirOwnBodies) {
    TestWorld world;
    auto& pair = GameObject::CreateTemplate("pair");
    auto& above = GameObject::Create("above", &pair.GetTransform());
    above.AddComponent<Body>().SetKinematic(true);
    auto& below = GameObject::Create("below", &pair.GetTransform());
    below.GetTransform().SetLocalPosition({0, -1, 0});
    below.AddComponent<SphereCollider>().SetRadius(0.1f);
    below.AddComponent<Body>();
    below.AddComponent<FixedJoint>().Connect(above.GetComponent<Body>());
    for (float x : {0.0f, 10.0f}) {
        GameObject& copy = Instantiate(pair, {x, 5, 0}, Quaternion::Identity);
        world.RunSeconds(1);
        EXPECT_NEAR(Vector3::Distance(copy.GetTransform().Child(1).Position(), {x, 4, 0}), 0, 0.01f);
        DestroyNow(*copy.GetTransform().Child(0).GetComponent<Body>());
        world.RunSeconds(1);
        EXPECT_LT(copy.GetTransform().Child(1).Position().y, 2) << "without its partner it holds nothing";
    }
}

TEST(Rope, PullsBothBodiesWhenItShortens) {
    TestWorld world;
    Body& left = MakeBall({0, 0, 0}, 0.2f, 1);
    Body& right = MakeBall({4, 0, 0}, 0.2f, 3);
    left.SetUsesGravity(false);
    right.SetUsesGravity(false);
    auto& rope = GameObject::Create("rope").AddComponent<Rope>();
    rope.Tie(left.transform, {0, 0, 0}, right.transform, {4, 0, 0});
    EXPECT_NEAR(rope.Length(), 4, 1e-5f);
    while (rope.Length() > 3.2f) {
        rope.SetLength(rope.Length() - 0.02f);
        world.Step(0.02);
    }
    EXPECT_NEAR(left.transform.Position().x, 0.6f, 0.05f) << "the lighter one comes further";
    EXPECT_NEAR(right.transform.Position().x, 3.8f, 0.05f);
    world.RunSeconds(1);
    EXPECT_LT(right.transform.Position().x - left.transform.Position().x, 3) << "a slack rope does not hold them apart";
}

TEST(Rope, PullsTogetherGentlyWhatWasHeldApartAndRodsPushApart) {
    for (const bool stiff : {false, true}) {
        TestWorld world;
        auto& hook = GameObject::Create("hook");
        Body& ball = MakeBall({0, stiff ? -1.0f : -5, 0}, 0.2f);
        ball.SetKinematic(true);
        auto& rope = GameObject::Create("rope").AddComponent<Rope>();
        rope.stiff = stiff;
        rope.Tie(hook.GetTransform(), {0, 0, 0}, ball.transform, ball.transform.Position());
        rope.SetLength(3);
        world.RunSeconds(0.2);
        ball.SetKinematic(false);
        float fastest = 0;
        world.RunUntil([&] { return fastest = std::max(fastest, ball.Velocity().Length()), false; }, 2);
        EXPECT_NEAR(ball.transform.Position().y, -3, 0.05f);
        EXPECT_LT(fastest, 7) << "it would fly past its place";
    }
}

TEST(Rope, ChainsSwingWithoutBouncing) {
    TestWorld world;
    Transform* last = &GameObject::Create("hook").GetTransform();
    std::vector<Body*> chain;
    for (int i = 1; i <= 14; ++i) {
        Body& ball = MakeBall({0, -0.5f * float(i), 0}, 0.1f, i < 14 ? 1 : 50);
        auto& rope = GameObject::Create("rope").AddComponent<Rope>();
        rope.Tie(*last, last->Position(), ball.transform, ball.transform.Position());
        last = &ball.transform;
        chain.push_back(&ball);
    }
    world.RunSeconds(5);
    chain.back()->SetVelocity({3, 0, 0});
    float shortest = INFINITY, longest = 0;
    for (int i = 0; i < 500; ++i) {
        world.Step(0.02);
        float length = 0;
        Vector3 above;
        for (const Body* ball : chain) length += Vector3::Distance(above, ball->Position()), above = ball->Position();
        shortest = std::min(shortest, length);
        longest = std::max(longest, length);
    }
    EXPECT_LT(longest, shortest * 1.05f);
}

TEST(Rope, SwingsWithoutStretchingOrGainingSpeed) {
    TestWorld world;
    auto& hook = GameObject::Create("hook");
    hook.GetTransform().SetPosition({0, 10, 0});
    Body& ball = MakeBall({3, 10, 0}, 0.2f, 50);
    ball.SetAngularDrag(0);
    auto& rope = GameObject::Create("rope").AddComponent<Rope>();
    rope.Tie(hook.GetTransform(), {0, 10, 0}, ball.transform, {3, 10, 0});
    float fastest = 0, longest = 0, highest = 0;
    for (int i = 0; i < 1000; ++i) {
        world.Step(0.02);
        const Vector3 place = ball.transform.Position();
        fastest = std::max(fastest, ball.Velocity().Length());
        longest = std::max(longest, Vector3::Distance(rope.FirstPoint(), rope.SecondPoint()));
        if (i > 50) highest = std::max(highest, place.y);
    }
    EXPECT_NEAR(fastest, std::sqrt(2 * 9.81f * 3), 0.4f);
    EXPECT_LT(longest, 3.1f);
    EXPECT_LT(highest, 10.05f);
    // The ball follows when the hook moves.
    for (int i = 1; i <= 100; ++i) {
        hook.GetTransform().SetPosition({float(i) * 0.2f, 10, 0});
        world.Step(0.02);
    }
    EXPECT_NEAR(Vector3::Distance(ball.transform.Position(), {20, 10, 0}), 3, 0.5f);
}

TEST(Rope, HangsFromAFixedPointAndSags) {
    TestWorld world;
    BoxCollider& ceiling = MakeBlock({0, 10, 0}, {4, 1, 4});
    for (bool stiff : {false, true}) {
        Body& lamp = MakeBall({0, 8, 0}, 0.2f);
        auto& rope = GameObject::Create("rope").AddComponent<Rope>();
        rope.stiff = stiff;
        rope.Tie(ceiling.transform, {0, 9.5f, 0}, lamp.transform, {0, 8, 0});
        world.RunSeconds(1);
        EXPECT_NEAR(lamp.transform.Position().y, 8, 0.02f);
        lamp.AddForce({0, 3, 0}, ForceMode::VelocityChange);
        world.RunFrames(10);
        EXPECT_EQ(lamp.transform.Position().y > 8.3f, !stiff) << "only a rod keeps its ends apart";
        if (!stiff) {
            const auto course = rope.Course(33);
            float length = 0, lowest = 10;
            for (size_t i = 1; i < course.size(); ++i) {
                length += Vector3::Distance(course[i - 1], course[i]);
                lowest = std::min(lowest, course[i].y);
            }
            EXPECT_EQ(course.front(), rope.FirstPoint());
            EXPECT_EQ(course.back(), rope.SecondPoint());
            EXPECT_LT(lowest, rope.SecondPoint().y);
        }
        DestroyNow(rope.gameObject);
        world.RunSeconds(1);
        EXPECT_LT(lamp.transform.Position().y, 6);
        DestroyNow(lamp.gameObject);
    }
}

}  // namespace
}  // namespace game
