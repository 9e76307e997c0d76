#include "engine/math/Spline.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
namespace {

std::vector<Vector3> Circle(float radius, std::initializer_list<float> degrees) {
    std::vector<Vector3> points;
    for (float angle : degrees)
        points.emplace_back(std::sin(angle * DegreesToRadians) * radius, 5,
                            std::cos(angle * DegreesToRadians) * radius);
    return points;
}

TEST(Spline, MeasuresItsWayRound) {
    const float radius = 100, round = 2 * Pi * radius;
    const Spline even(Circle(radius, {0, 30, 60, 90, 120, 150, 180, 210, 240, 270, 300, 330}), true);
    EXPECT_NEAR(even.Length(), round, round * 0.002f);
    const Pose quarter = even.At(even.Length() / 4);
    EXPECT_NEAR(Vector3::Distance(quarter.position, {radius, 5, 0}), 0, 0.1f);
    EXPECT_NEAR(Vector3::Angle(quarter.rotation * Vector3::Forward, Vector3::Back), 0, 1);
    EXPECT_NEAR((quarter.rotation * Vector3::Up).y, 1, 1e-4f);
    EXPECT_LT(Vector3::Distance(even.At(-10).position, even.At(even.Length() - 10).position), 0.01f);
    EXPECT_LT(Vector3::Distance(even.At(even.Length()).position, even.At(0).position), 0.01f);
    EXPECT_NEAR(even.DistanceNear({2 * radius, 60, 0}), even.Length() / 4, 0.2f);
}

TEST(Spline, RunsAtASteadySpeedOverUnevenPoints) {
    const Spline line(Circle(80, {0, 5, 12, 60, 100, 170, 175, 250, 300}), true);
    Pose before = line.At(0);
    for (float distance = 0.5f; distance <= line.Length() + 3; distance += 0.5f) {
        const Pose now = line.At(distance);
        EXPECT_NEAR(Vector3::Distance(before.position, now.position), 0.5f, 0.015f) << distance;
        EXPECT_LT(Vector3::Angle(before.rotation * Vector3::Forward, now.rotation * Vector3::Forward), 8) << distance;
        before = now;
    }
}

TEST(Spline, StopsAtTheEndsOfAnOpenLine) {
    const Spline line({{0, 0, 0}, {0, 3, 10}, {0, 3, 20}}, false);
    EXPECT_NEAR(line.Length(), 20.6f, 0.3f);
    EXPECT_EQ(line.At(-5).position, Vector3(0, 0, 0));
    EXPECT_LT(Vector3::Distance(line.At(99).position, {0, 3, 20}), 1e-4f);
    EXPECT_GT((line.At(2).rotation * Vector3::Forward).y, 0.2f) << "it looks where it goes, uphill too";
    EXPECT_NEAR(line.At(line.DistanceNear({7, 0, 15})).position.z, 15, 0.1f);
}

TEST(Spline, IsNowhereWithoutPoints) {
    for (const Spline& line : {Spline(), Spline({{1, 2, 3}, {4, 5, 6}}, true), Spline({{1, 2, 3}}, false)}) {
        EXPECT_EQ(line.Length(), 0);
        EXPECT_EQ(line.At(10).position, Vector3());
        EXPECT_EQ(line.DistanceNear({1, 0, 0}), 0);
    }
}

}  // namespace
}  // namespace engine
