#include "engine/anim/CameraRig.h"

#include <gtest/gtest.h>

#include "support/TestWorld.h"

namespace game {
namespace {

TEST(CameraRig, FollowsAndLooksAtItsTargets) {
    TestWorld world;
    Transform& car = GameObject::Create("car").GetTransform();
    car.SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    auto& rig = GameObject::Create("camera").AddComponent<CameraRig>([&](CameraRig& made) {
        made.follow = made.lookAt = car;
        made.followOffset = {0, 2, -5};
        made.lookOffset = {0, 2, 0};
    });
    EXPECT_EQ(rig.transform.Position(), Vector3(5, 2, 0)) << "in its place from the start, behind the car";
    EXPECT_GT(Vector3::Dot(rig.transform.Forward(), Vector3::Right), 0.9999f);

    car.SetPosition({20, 0, 0});
    world.Step(0.05);
    EXPECT_GT(rig.transform.Position().x, 5.1f);
    EXPECT_LT(rig.transform.Position().x, 12) << "it lags behind";
    world.RunSeconds(2);
    EXPECT_NEAR(rig.transform.Position().x, 15, 0.01f);

    rig.turnsAlong = false;
    rig.followTime = 0;
    world.Step(0.05);
    EXPECT_EQ(rig.transform.Position(), Vector3(20, 2, -5));
    Destroy(car.gameObject);
    world.RunFrames(3);
    EXPECT_EQ(rig.transform.Position(), Vector3(20, 2, -5)) << "without a target it stays";
}

class Ceiling : public Component, public CameraRigStage {
public:
    Vector3 Correct(Vector3 position) override { return position.WithY(std::min(position.y, 3.0f)); }
};

TEST(CameraRig, IsTurnedByItsPlayerAndKeepsToItsStages) {
    TestWorld world;
    GameObject& camera = GameObject::Create("camera");
    camera.AddComponent<Ceiling>();  // is added before the rig, which must not undo its work
    auto& rig = camera.AddComponent<CameraRig>([&](CameraRig& made) {
        made.follow = made.lookAt = GameObject::Create("craft").GetTransform();
        made.followOffset = {0, 0, -10};
        made.followTime = made.lookTime = 0;
        made.turnAxis = "Mouse X";
        made.tiltAxis = "Mouse Y";
    });
    float across = 0, up = 0;
    CameraRig::axisSource = [&](std::string_view axis) { return axis == "Mouse X" ? across : up; };
    across = 90;
    world.Step(0.05);
    across = 0;
    EXPECT_LT(Vector3::Distance(rig.transform.Position(), {-10, 0, 0}), 0.001f);
    up = -500;  // turns up as far as the limit, not over the top
    world.Step(0.05);
    up = 0;
    world.RunFrames(3);
    EXPECT_FLOAT_EQ(rig.transform.Position().y, 3);
    EXPECT_LT(rig.transform.Position().x, -1);
    EXPECT_LT(rig.transform.Forward().y, -0.5f);
}

}  // namespace
}  // namespace game
