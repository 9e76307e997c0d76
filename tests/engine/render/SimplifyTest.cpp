#include "engine/render/Simplify.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/render/Solids.h"

using namespace engine;

// Number of edges that only one triangle uses, comparing vertices by place. A closed surface has none.
static int OpenEdges(const Mesh& mesh) {
    auto key = [&](uint32_t i) {
        const Vector3 v = mesh.vertices[i] * 1000.0f;
        return std::tuple(std::lround(v.x), std::lround(v.y), std::lround(v.z));
    };
    std::map<std::pair<decltype(key(0)), decltype(key(0))>, int> uses;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3)
        for (int k = 0; k < 3; ++k) {
            const auto a = key(mesh.triangles[i + k]), b = key(mesh.triangles[i + (k + 1) % 3]);
            a < b ? ++uses[{a, b}] : --uses[{b, a}];
        }
    return int(std::count_if(uses.begin(), uses.end(), [](auto& edge) { return edge.second != 0; }));
}

TEST(Simplify, KeepsShapeColoursAndParts) {
    Mesh mesh;
    for (auto [color, x] : {std::pair(Color::Red, 0.0f), std::pair(Color::Blue, 3.0f)}) {
        Mesh ball = Solids::Ball({2, 2, 2});
        ball.colors.assign(ball.vertices.size(), color);
        if (x > 0) mesh.partStarts.push_back(uint32_t(mesh.triangles.size()));
        mesh.Append(ball, {{x, 0, 0}, {}});
    }
    const Mesh small = *Simplified(mesh, 0.4f);
    EXPECT_LT(small.triangles.size(), mesh.triangles.size() * 2 / 3);
    EXPECT_GT(small.triangles.size(), 60u);
    EXPECT_EQ(OpenEdges(small), 0);
    EXPECT_NEAR(small.GetBounds().Size().x, 5, 0.4f);

    const std::set<uint32_t> used(small.triangles.begin(), small.triangles.end());
    EXPECT_EQ(used.size(), small.vertices.size()) << "vertices that no triangle needs are drawn too";

    ASSERT_EQ(small.partStarts.size(), 1u);
    for (size_t i = 0; i < small.triangles.size(); ++i)
        EXPECT_EQ(small.colors[small.triangles[i]], i < small.partStarts[0] ? Color::Red : Color::Blue);
}

// A wall of planks is made of panels, each of which begins the pattern anew. So their common corners must not be
// merged.
TEST(Simplify, KeepsPatternsWhereTheyMeet) {
    Mesh wall;
    for (int panel = 0; panel < 6; ++panel) {
        Mesh part;
        for (const Vector2 corner : {Vector2(-1, 0), Vector2(-1, 3), Vector2(1, 3), Vector2(1, 0)}) {
            part.vertices.push_back({corner.x, corner.y, 0});
            part.normals.push_back(-Vector3::Forward);
            part.uv.push_back(corner);
        }
        part.triangles = {0, 1, 2, 0, 2, 3};
        wall.Append(part, {{float(2 * panel), 0, 0}, {}});
    }
    const Mesh far = *Simplified(wall, 0.5f);
    ASSERT_EQ(far.triangles.size(), wall.triangles.size());
    for (size_t i = 0; i < far.triangles.size(); i += 3)
        for (int k = 0; k < 3; ++k) {
            const uint32_t a = far.triangles[i + k], b = far.triangles[i + (k + 1) % 3];
            EXPECT_NEAR((far.uv[a] - far.uv[b]).Length(), Vector3::Distance(far.vertices[a], far.vertices[b]), 0.01f);
        }
}
