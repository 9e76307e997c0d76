#include "engine/render/TrailRenderer.h"

#include <gtest/gtest.h>

#include "support/TestWorld.h"

using namespace engine;

TEST(TrailRenderer, IsAsLongAsItsTimeAndFadesWhenItEnds) {
    TestWorld world;
    TrailRenderer& trail = GameObject::Create("Star").AddComponent<TrailRenderer>();
    trail.time = 0.5f;
    trail.minDistance = 0.5f;
    auto fly = [&](double seconds) {
        for (const double end = Time().Now() + seconds; Time().Now() < end - 1e-6; world.Step(0.01)) {
            trail.transform.Translate({0.1f, 0, 0});  // 10 m/s
        }
    };
    fly(2);
    EXPECT_NEAR(trail.GetBounds().Size().x, 5, 0.7f);
    EXPECT_NEAR(trail.PointCount(), 10, 2);
    trail.emitting = false;
    fly(0.2);
    EXPECT_GT(trail.PointCount(), 3);
    fly(0.4);
    EXPECT_EQ(trail.PointCount(), 0);
}
