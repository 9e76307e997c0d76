#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "support/TestWorld.h"
#include "weapons/Laser.h"

namespace game {
namespace {

TEST(LaserFlash, EndsAtWhatIsInFrontOfItAndGoesOutEachTime) {
    TestWorld world;
    GameObject& wall = GameObject::Create("Wall");
    wall.GetTransform().SetPosition({0, 0, 6});
    wall.AddComponent<BoxCollider>().SetSize({4, 4, 2});
    GameObject& object = GameObject::Create("Flash");
    auto& line = object.AddComponent<LineRenderer>();
    object.AddComponent<game::Laser>();
    for (const float end : {5.0f, 500.0f}) {
        object.SetActive(true);
        world.RunRealSeconds(0.1);
        ASSERT_EQ(line.points.size(), 2u);
        EXPECT_NEAR(line.points[1].z, end, 0.1f);
        EXPECT_TRUE(object.ActiveSelf());
        world.RunRealSeconds(0.3);
        EXPECT_FALSE(object.ActiveSelf());
        wall.SetActive(false);
    }
}

}  // namespace
}  // namespace game
