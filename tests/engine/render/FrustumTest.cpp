#include "engine/render/Frustum.h"

#include <gtest/gtest.h>

#include "engine/math/Matrix.h"

using namespace engine;

TEST(Frustum, SeesShadowsOfThingsOutOfSight) {
    // Looks along z from the origin, 45 degrees to each side; the light comes from above and from the right.
    const Frustum view(Matrix4::Perspective(90, 1, 0.1f, 100) * Matrix4::View({}, {}));
    const Vector3 fall(-20, -20, 0);
    const Vector3 half = Vector3::One * 0.5f;
    struct Case {
        const char* where;
        Vector3 place;
        bool seen, shadowSeen;
    };
    for (const Case& each : {Case{"in view", {0, 0, 10}, true, true},
                             {"above, its shadow falls into the view", {0, 20, 10}, false, true},
                             {"to the right, its shadow falls into the view", {20, 5, 10}, false, true},
                             {"far to the right, its shadow reaches the ground before", {35, 5, 10}, false, false},
                             {"to the left, where the light goes on to", {-20, 0, 10}, false, false},
                             {"below", {0, -20, 10}, false, false},
                             {"behind the viewer", {0, 10, -10}, false, false}}) {
        EXPECT_EQ(view.Sees({each.place, half}), each.seen) << each.where;
        EXPECT_EQ(view.SeesOnTheWay({each.place, half}, fall), each.shadowSeen) << each.where;
    }
}
