#include "engine/render/Sky.h"

#include <gtest/gtest.h>

#include "engine/render/Environment.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(Sky, SetsTheLightByHourAndWeather) {
    TestWorld world;
    auto& sky = GameObject::Create("Sky").AddComponent<Sky>();
    const Atmosphere day;
    Environment& now = Environment::Current();
    EXPECT_LT(Vector3::Angle(now.towardsSun, day.towardsSun), 1);
    EXPECT_NEAR(now.sunIntensity, day.sunIntensity, 0.01f);
    EXPECT_NEAR(now.skyTop.b, day.skyTop.b, 0.01f);

    // At any hour the sun or the moon shines from above, and hour 24 is the same as hour 0.
    for (float hour = 0; hour <= 24; hour += 0.25f) {
        sky.SetHour(hour);
        EXPECT_GT(now.towardsSun.y, 0) << hour;
        EXPECT_GE(now.sunIntensity, 0) << hour;
    }
    EXPECT_LT(now.skyTop.b, 0.1f);
    EXPECT_EQ(now.stars, 1);
    const float midnight = now.sunIntensity;
    sky.SetHour(0);
    EXPECT_FLOAT_EQ(now.sunIntensity, midnight);

    // Values that other code sets stay until the sky changes.
    now.fogDensity = 0.1f;
    world.RunFrames(3);
    EXPECT_EQ(now.fogDensity, 0.1f);
    sky.SetHour(10);
    auto storm = std::make_shared<SkyProfile>();
    storm->sunlight = 0.5f;
    storm->fogDensity = 0.02f;
    sky.SetProfile(storm);
    EXPECT_NEAR(now.sunIntensity, day.sunIntensity / 2, 0.01f);
    EXPECT_EQ(now.fogDensity, 0.02f);
    sky.SetProfile(nullptr);
    EXPECT_NEAR(now.sunIntensity, day.sunIntensity, 0.01f);
}
