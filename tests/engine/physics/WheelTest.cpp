#include <gtest/gtest.h>

#include "engine/physics/Things.h"
#include "engine/physics/Wheel.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// A car of 1200 kg on four wheels, 1.6 m wide and 2.6 m between the axles.
struct Car {
    Body& body;
    std::vector<Wheel*> wheels;  // front left, front right, rear left, rear right

    explicit Car(Vector3 place, Quaternion rotation = Quaternion::Identity)
        : body(MakeCrate(place, 1200, {1.8f, 0.7f, 4})) {
        body.transform.SetRotation(rotation);
        body.SetCenterOfMass({0, -0.2f, 0});
        for (float z : {1.3f, -1.3f}) {
            for (float x : {-0.8f, 0.8f}) {
                auto& object = GameObject::Create("wheel", &body.transform);
                object.GetTransform().SetLocalPosition({x, -0.2f, z});
                auto& wheel = object.AddComponent<Wheel>();
                wheel.radius = 0.35f;
                wheel.suspensionDistance = 0.2f;
                wheels.push_back(&wheel);
            }
        }
        wheels[0]->SetSubsteps(40, 13, 8);
    }
    void Drive(float torque, float brake = 0, float steer = 0) {
        for (size_t i = 0; i < 4; ++i) {
            wheels[i]->motorTorque = torque / 4;
            wheels[i]->brakeTorque = brake;
            wheels[i]->steerAngle = i < 2 ? steer : 0;
        }
    }
    float Tilt() const { return Vector3::Angle(body.transform.Up(), Vector3::Up); }
    float Speed() const { return Vector3::Dot(body.Velocity(), body.transform.Forward()); }
};

TEST(Wheel, CarSettlesOnItsSpringsAndSleeps) {
    TestWorld world;
    MakeGround();
    Car car({0, 1.5f, 0});
    world.RunSeconds(4);
    // The springs settle in the middle of their travel, whatever the car weighs.
    EXPECT_NEAR(car.body.transform.Position().y, 0.2f + 0.1f + 0.35f, 0.02f);
    EXPECT_LT(car.Tilt(), 0.5f);
    EXPECT_TRUE(car.body.IsSleeping());
    float load = 0;
    for (Wheel* wheel : car.wheels) {
        ASSERT_TRUE(wheel->GroundHit());
        load += wheel->GroundHit()->force;
        EXPECT_NEAR(wheel->GroundHit()->point.y, 0, 1e-3f);
        EXPECT_NEAR(wheel->GetPose().position.y, 0.35f, 0.02f);
    }
    EXPECT_NEAR(load, 1200 * 9.81f, 1500);
    car.Drive(1e-7f);
    world.RunSeconds(1);
    EXPECT_FALSE(car.body.IsSleeping()) << "the smallest torque keeps it awake";
}

// Colliders of animated limbs move in the physics world only when something looks for them. Here only the wheel does.
TEST(Wheel, StandsOnALimbOnlyWhileThatIsUnderIt) {
    TestWorld world;
    Car car({0, 0.66f, 0});
    car.body.SetKinematic(true);
    Transform& person = GameObject::Create("Person").GetTransform();
    Transform& hand = person.AddChild("Hand", {0, 0, 0.6f});
    for (Transform* each : {&person, &hand}) {
        each->gameObject.AddComponent<SphereCollider>().SetRadius(0.1f);
        each->gameObject.AddComponent<Body>().SetKinematic(true);
    }
    for (bool under : {false, true, false, true}) {
        person.SetPosition(under ? Vector3(-0.8f, 0, 0.7f) : Vector3(-0.8f, 0, 50));
        for (int i = 0; i < 3; ++i) {
            hand.SetLocalRotation(hand.LocalRotation());  // as animation does in each frame
            world.Step(0.02);
            const WheelHit* ground = car.wheels[0]->GroundHit();
            ASSERT_EQ(bool(ground), under);
            if (ground) {
                EXPECT_EQ(ground->collider->Name(), "Hand");
            }
        }
    }
}

TEST(Wheel, BrakesHoldACarOnASlope) {
    TestWorld world;
    const Quaternion slope = Quaternion::Euler(-20, 0, 0);
    for (float across : {0.0f, 90.0f}) {
        BoxCollider& hill = MakeBlock(slope * Vector3(0, -5, 0), {200, 10, 200});
        hill.transform.SetRotation(slope);
        Car car(slope * Vector3(0, 0.7f, 0), slope * Quaternion::Euler(0, across, 0));
        car.Drive(0, 3000);
        world.RunSeconds(2);
        const Vector3 start = car.body.transform.Position();
        world.RunSeconds(10);
        EXPECT_NEAR(Vector3::Distance(car.body.transform.Position(), start), 0, 0.02f) << across;
        car.Drive(1e-7f, 0);
        world.RunSeconds(2);
        if (across == 0)
            EXPECT_LT(car.Speed(), -4) << "without brakes it rolls back";
        else
            EXPECT_NEAR(Vector3::Distance(car.body.transform.Position(), start), 0, 0.1f) << "sideways it does not";
        DestroyNow(car.body.gameObject);
        DestroyNow(hill.gameObject);
    }
}

// A floor that rises slowly would otherwise come up through the wheels of a sleeping car, and throw it into the air.
TEST(Wheel, ASlowLiftCarriesAParkedCar) {
    for (const float speed : {0.05f, 0.2f, 0.45f, -0.2f}) {
        SCOPED_TRACE(speed);
        TestWorld world;
        Body& lift = MakeCrate({0, 2.5f, 0}, 1, {6, 1, 8});
        lift.SetKinematic(true);
        Car car({0, 4, 0});
        world.RunSeconds(5);
        ASSERT_TRUE(car.body.IsSleeping());
        const float high = car.body.transform.Position().y - lift.transform.Position().y;
        for (int i = 0; i < 300; ++i) {
            lift.MoveTo(lift.transform.Position() + Vector3(0, speed * 0.02f, 0));
            world.Step(0.02);
            ASSERT_NEAR(car.body.transform.Position().y - lift.transform.Position().y, high, 0.1f) << i;
        }
    }
}

TEST(Wheel, CarDrivesStraightBrakesAndSteers) {
    TestWorld world;
    MakeGround();
    Car car({0, 0.66f, 0});
    world.RunSeconds(1);
    car.Drive(1200);
    world.RunSeconds(5);
    // 1200 Nm on wheels of 0.35 m accelerate 1200 kg by 2.86 m/s²; the wheels' inertia takes a little of it.
    EXPECT_NEAR(car.Speed(), 14, 0.7f);
    EXPECT_NEAR(car.body.transform.Position().x, 0, 0.05f);
    EXPECT_NEAR(car.wheels[0]->Rpm(), car.Speed() / 0.35f * 60 / (2 * Pi), 5);
    EXPECT_LT(car.Tilt(), 3);

    const float before = car.body.transform.Position().z, speed = car.Speed();
    car.Drive(0, 700);
    world.RunUntil([&] { return car.Speed() < 0.01f; });
    const float way = car.body.transform.Position().z - before;
    EXPECT_NEAR(way, speed * speed / 2 / (4 * 700 / 0.35f / 1200), 1);
    world.RunSeconds(1);
    EXPECT_NEAR(car.Speed(), 0, 0.01f) << "and it does not roll back";

    car.Drive(600, 0, 15);
    world.RunSeconds(3);
    EXPECT_GT(car.body.transform.EulerAngles().y, 30) << "to the right";
    EXPECT_LT(car.body.transform.EulerAngles().y, 200);
    EXPECT_LT(car.Tilt(), 8);
    car.Drive(-600);
    world.RunSeconds(8);
    EXPECT_LT(car.Speed(), -5);
}

TEST(Wheel, FastCarsKeepTheirWheelsDown) {
    TestWorld world;
    MakeGround();
    for (float steer : {10.0f, 35.0f}) {
        Car car({0, 0.66f, 0});
        car.body.SetVelocity({0, 0, 30});
        world.RunSeconds(0.5);
        float mostTilt = 0, mostSlip = 0;
        for (int i = 0; i < 300; ++i) {
            car.Drive(800, 0, i % 120 < 60 ? steer : -steer);
            world.Step(0.02);
            mostTilt = std::max(mostTilt, car.Tilt());
            if (auto* hit = car.wheels[0]->GroundHit()) mostSlip = std::max(mostSlip, std::abs(hit->sidewaysSlip));
        }
        EXPECT_LT(mostTilt, 25) << steer;
        EXPECT_GT(mostSlip, 0.2f) << "it slides past the grip";
        DestroyNow(car.body.gameObject);
    }
}

TEST(Wheel, SlipsByItsFrictionCurves) {
    TestWorld world;
    MakeGround();
    struct Case {
        const char* name;
        float brake;  // newton metres on each wheel
        float extremum, asymptote, stiffness;
        float slowing;  // metres a second, each second
    };
    for (const Case& test : {Case{"the brakes let the wheels turn", 400, 1, 0.5f, 1, 4 * 400 / 0.35f / 1200},
                             Case{"locked wheels slide", 9000, 1, 0.5f, 1, 0.5f * 9.81f},
                             Case{"other tyres", 9000, 1.2f, 0.8f, 0.5f, 0.4f * 9.81f}}) {
        Car car({0, 0.66f, 0});
        for (Wheel* wheel : car.wheels) {
            wheel->forwardFriction.extremumValue = test.extremum;
            wheel->forwardFriction.asymptoteValue = test.asymptote;
            wheel->forwardFriction.stiffness = test.stiffness;
        }
        car.body.SetVelocity({0, 0, 25});
        car.Drive(1e-7f);
        world.RunSeconds(1);
        car.Drive(0, test.brake);
        world.RunSeconds(0.5);
        const float speed = car.Speed();
        world.RunSeconds(1);
        EXPECT_NEAR(speed - car.Speed(), test.slowing, 0.4f) << test.name;
        EXPECT_EQ(car.wheels[0]->Rpm() == 0, test.brake > 1000) << test.name;
        DestroyNow(car.body.gameObject);
    }
}

TEST(Wheel, IceGivesNoGrip) {
    TestWorld world;
    MakeGround();
    Car car({0, 0.66f, 0});
    for (Wheel* wheel : car.wheels) wheel->forwardFriction.stiffness = wheel->sidewaysFriction.stiffness = 0.02f;
    world.RunSeconds(1);
    car.Drive(4000);
    world.RunSeconds(1);
    EXPECT_LT(car.Speed(), 0.5f);
    EXPECT_GT(car.wheels[0]->Rpm(), 500) << "the wheels spin";
    EXPECT_GT(car.wheels[0]->GroundHit()->forwardSlip, 0.8f);
}

}  // namespace
}  // namespace game
