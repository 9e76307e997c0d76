/*
 * Checks the triangles that AddBand makes from a row of points, and how Lift shifts finished
 * vertices towards a viewer. Both change a vertex list that the caller owns, with three vertices
 * to a triangle.
 */
#include "engine/render/LineBand.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

TEST(LineBand, KeepsItsWidthRoundCornersAndFacesTheViewer) {
    const BandPoint points[] = {
        {{0, 0, 0}, 0.2f, Color::Red, {}}, {{2, 0, 0}, 0.2f, Color::White, {}}, {{2, 2, 0}, 0.2f, Color::White, {}}};
    std::vector<DrawVertex> triangles;
    AddBand(triangles, points, {{1, 1, -1000}, {}});
    ASSERT_EQ(triangles.size(), 12u);
    float area = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const Vector3 a = triangles[i].position;
        const Vector3 front = Vector3::Cross(triangles[i + 1].position - a, triangles[i + 2].position - a);
        EXPECT_LT(front.z, 0);
        area += front.Length() / 2;
    }
    // Two segments of 2 by 0.2 give 0.4 each; at the corner the outer side gains what the inner
    // side loses.
    EXPECT_NEAR(area, 0.8f, 0.01f);
    EXPECT_EQ(triangles[0].color, Color::Red);
}

TEST(LineBand, EndsSquareWhereItTurnsBack) {
    // Drawn out to a point, the corner would reach 0.1 / cos(turn / 2) from the middle: 0.22 at
    // 125 degrees, 1.15 at 170 and without end at 180.
    for (const float degrees : {125.0f, 170.0f, 180.0f}) {
        SCOPED_TRACE(degrees);
        const Vector3 back = Quaternion::Euler(0, 0, degrees) * Vector3::Right;
        const BandPoint points[] = {{Vector3::Left, 0.2f, {}, Vector3::Back},
                                    {Vector3::Zero, 0.2f, {}, Vector3::Back},
                                    {back, 0.2f, {}, Vector3::Back}};
        std::vector<DrawVertex> triangles;
        AddBand(triangles, points, {});
        for (const Vector3 corner : {Vector3::Up, Vector3::Down, Quaternion::Euler(0, 0, 90) * back})
            EXPECT_TRUE(std::ranges::any_of(triangles, [&](const DrawVertex& vertex) {
                return Vector3::Distance(vertex.position, corner * 0.1f) < 0.001f;
            }));
    }
}

TEST(LineBand, IsLiftedOnlyTowardsThoseBeforeIt) {
    const Vector3 place{0.5f, 0, 0};
    for (const Vector3 viewer : {Vector3(2, 1, -3), Vector3(2, 1, 3)}) {
        std::vector<DrawVertex> mark{{place, Vector3::Back, {}, {}}};
        Lift(mark, {viewer, {}}, 0.1f);
        const Vector3 way = mark[0].position - place;
        // The 0.1 counts along the normal, not along the way: for the viewer in front the vertex
        // moves by (0.05, 0.033, -0.1). For the one behind it stays where it is.
        EXPECT_NEAR(way.z, viewer.z < 0 ? -0.1f : 0, 1e-5f);
        EXPECT_NEAR(Vector3::Cross(way, viewer - place).Length(), 0, 1e-5f) << "it moves in the picture";
    }
}
