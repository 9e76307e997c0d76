#include <gtest/gtest.h>

#include "online/vehicles/OrbitCamera.h"
#include "support/TestWorld.h"

namespace game::TarnwickOnline {
namespace {

TEST(OrbitCamera, CirclesRoundItsTargetWithinItsLimits) {
    TestWorld world;
    auto& target = GameObject::Create("Ship").AddComponent<FocusPoint>();
    target.transform.SetPosition({10, 0, 0});
    auto& orbit = GameObject::Create("Camera").AddComponent<OrbitCamera>();
    orbit._target = target;
    struct Case {
        float yaw, pitch, becomesYaw, becomesPitch;
    };
    for (const Case& each : {Case{36, 10, 36, 10}, {100, 0, 45, 10}, {-200, -100, 315, 315}}) {
        orbit.Move(each.yaw, each.pitch);
        EXPECT_NEAR(orbit.Yaw(), each.becomesYaw, 0.1f);
        EXPECT_NEAR(orbit.Pitch(), each.becomesPitch, 0.1f);
    }
    world.RunSeconds(6);
    EXPECT_NEAR(Vector3::Distance(orbit.transform.Position(), target.transform.Position()), 5, 0.01f);
    const Vector3 way = target.transform.Position() - orbit.transform.Position();
    EXPECT_LT(Vector3::Angle(orbit.transform.Forward(), way), 0.1f) << "it looks there";
}

}  // namespace
}  // namespace game::TarnwickOnline
