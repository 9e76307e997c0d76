#include "engine/math/MathHelpers.h"

#include <gtest/gtest.h>

#include <climits>

#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Quaternion.h"

namespace engine {
namespace {

TEST(MathHelpers, WrapNumbersAndAngles) {
    EXPECT_FLOAT_EQ(Math::Repeat(-1, 3), 2);
    EXPECT_FLOAT_EQ(Math::Repeat(7.5f, 3), 1.5f);
    EXPECT_LT(Math::Repeat(-1e-9f, 360), 360) << "never the length itself";
    EXPECT_FLOAT_EQ(Math::PingPong(4, 3), 2);
    EXPECT_FLOAT_EQ(Math::PingPong(-1, 3), 1);
    EXPECT_FLOAT_EQ(Math::DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(Math::DeltaAngle(10, 350), -20);
    EXPECT_FLOAT_EQ(Math::LerpAngle(350, 10, 0.75f), 365);
    EXPECT_FLOAT_EQ(Math::MoveTowardsAngle(350, 10, 15), 365);
    EXPECT_FLOAT_EQ(Math::MoveTowards(5, 1, 3), 2);
    EXPECT_FLOAT_EQ(Math::MoveTowards(5, 4, 3), 4);
}

TEST(MathHelpers, HalvesGoToTheEvenNeighbour) {
    EXPECT_EQ(Math::RoundToInt(0.5), 0);
    EXPECT_EQ(Math::RoundToInt(1.5), 2);
    EXPECT_EQ(Math::RoundToInt(-2.5), -2);
    EXPECT_EQ(Math::RoundToInt(1e20), INT_MAX);
    EXPECT_EQ(Math::RoundToInt(NAN), 0);
    EXPECT_DOUBLE_EQ(Math::Round(0.125, 2), 0.12);
}

TEST(MathHelpers, DampedValuesArriveWithoutOvershoot) {
    float angle = 350, velocity = 0, before = angle;
    for (int i = 0; i < 200; ++i) {
        angle = Math::SmoothDampAngle(angle, 10, velocity, 0.3f, 0.02f);
        EXPECT_GE(angle, before);
        EXPECT_LE(angle, 370.001f);
        before = angle;
    }
    EXPECT_NEAR(angle, 370, 0.01f);

    float value = 0;
    velocity = 0;
    for (int i = 0; i < 50; ++i) {
        const float next = Math::SmoothDamp(value, 100, velocity, 0.3f, 0.02f, 10);
        EXPECT_LE(next - value, 10 * 0.02f + 1e-4f) << "the top speed holds";
        value = next;
    }
}

TEST(MathHelpers, NoiseIsSmoothAndVaried) {
    float low = 1, high = 0, largestStep = 0, before = Math::PerlinNoise(-50, 3.3f);
    for (float x = -50; x < 50; x += 0.01f) {
        const float value = Math::PerlinNoise(x, 3.3f);
        largestStep = std::max(largestStep, std::abs(value - before));
        low = std::min(low, value);
        high = std::max(high, value);
        before = value;
    }
    EXPECT_LT(low, 0.25f);
    EXPECT_GT(high, 0.75f);
    EXPECT_LT(largestStep, 0.03f);
    EXPECT_FLOAT_EQ(Math::PerlinNoise(7, -4), 0.5f);
    EXPECT_NE(Math::PerlinNoise(1.5f, 0.5f), Math::PerlinNoise(2.5f, 0.5f));
}

TEST(Curve, RunsThroughItsKeys) {
    const Curve ease = Curve::EaseInOut(0, 0, 2, 10);
    EXPECT_FLOAT_EQ(ease(0.5f), 1.5625f);
    EXPECT_FLOAT_EQ(ease(1), 5);
    EXPECT_FLOAT_EQ(ease(-1), 0);
    EXPECT_FLOAT_EQ(ease(3), 10);
    EXPECT_FLOAT_EQ(Curve::Linear(1, 2, 3, 6)(1.5f), 3);
    EXPECT_FLOAT_EQ(Curve()(1), 0);

    Curve steps{{2, 5}, {0, 1, 0, INFINITY}, {1, 3, INFINITY, INFINITY}};
    EXPECT_FLOAT_EQ(steps(0.99f), 1);
    EXPECT_FLOAT_EQ(steps(1), 3);
    EXPECT_FLOAT_EQ(steps(1.99f), 3);
    EXPECT_FLOAT_EQ(steps(2), 5);

    Curve wave = Curve::Linear(0, 0, 1, 1);
    wave.ends = Curve::Ends::Repeat;
    EXPECT_FLOAT_EQ(wave(2.25f), 0.25f);
    EXPECT_FLOAT_EQ(wave(1), 1);
    wave.ends = Curve::Ends::PingPong;
    EXPECT_FLOAT_EQ(wave(1.25f), 0.75f);
}

TEST(Gradient, BlendsColoursAndOpacityApart) {
    Gradient gradient(Color::Black, Color::White.WithAlpha(0));
    EXPECT_EQ(gradient.Evaluate(0.25f), Color(0.25f, 0.25f, 0.25f, 0.75f));
    EXPECT_EQ(gradient.Evaluate(2), Color::White.WithAlpha(0));

    gradient.colors = {{0.2f, Color::Red}, {0.6f, Color::Green}, {1, Color::Blue}};
    gradient.alphas.clear();
    EXPECT_EQ(gradient.Evaluate(0), Color::Red);
    EXPECT_EQ(gradient.Evaluate(0.8f), Color(0, 0.5f, 0.5f));
    gradient.steps = true;
    EXPECT_EQ(gradient.Evaluate(0.3f), Color::Green);
    EXPECT_EQ(Gradient().Evaluate(0.5f), Color::White);
}

// Physics can't place bodies with a rotation of length 0.
TEST(Quaternion, HasALengthOfOneOnceNormalized) {
    for (const float part : {0.0f, 1e-30f, 1.0f, 1e30f})
        EXPECT_FLOAT_EQ(
            Quaternion::Dot(Quaternion{part, 0, 0, part}.Normalized(), Quaternion{part, 0, 0, part}.Normalized()), 1)
            << part;
}

// Such a turn has put people who got up on their heads.
TEST(Quaternion, TurnsAboutWithoutFallingOver) {
    for (const Vector3 way : {Vector3::Forward, Vector3::Right, Vector3(0.6f, 0, -0.8f)})
        EXPECT_GT((Quaternion::FromToRotation(way, -way) * Vector3::Up).y, 0.99f);
    EXPECT_NEAR((Quaternion::FromToRotation(Vector3::Up, Vector3::Down) * Vector3::Up).y, -1, 1e-5f);
}

}  // namespace
}  // namespace engine
