#include <gtest/gtest.h>

#include "support/TestWorld.h"
#include "weapons/motion/Spring.h"

using namespace engine;
using namespace game::Ombrevo;

// The spring's value after this many seconds, with frames of this length.
static float After(TestWorld& world, float seconds, double frame) {
    Spring spring(SpringSettings::Default);
    spring.UpdateEndValue({1, 0, 0});
    for (int i = 0; i < int(std::lround(seconds / frame)); ++i) {
        world.Step(frame);
        spring.Evaluate();
    }
    return spring.currentValue.x;
}

TEST(Spring, GetsToItsEndAtAnyFrameRate) {
    TestWorld world;
    const float smooth = After(world, 0.2f, 1.0 / 240);
    for (const double frame : {1.0 / 144, 1.0 / 60, 1.0 / 30, 0.0017, 0.00101})
        EXPECT_NEAR(After(world, 0.2f, frame), smooth, 0.03f) << frame;
    EXPECT_NEAR(After(world, 3, 1.0 / 60), 1, 0.001f);
}

TEST(Spring, StandsStillWhileTheGameIsPaused) {
    TestWorld world;
    Spring spring;
    spring.UpdateEndValue({1, 0, 0});
    world.Step(0.1);
    const float before = spring.Evaluate().x;
    EXPECT_GT(before, 0);
    Time().SetScale(0);
    world.Step(0.1);
    EXPECT_EQ(spring.Evaluate().x, before);
}
