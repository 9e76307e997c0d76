#include "engine/render/Solids.h"

#include <gtest/gtest.h>

#include <map>

using namespace engine;

namespace {

float Volume(const Mesh& mesh) {
    float sum = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const Vector3 a = mesh.vertices[mesh.triangles[i]], b = mesh.vertices[mesh.triangles[i + 1]],
                      c = mesh.vertices[mesh.triangles[i + 2]];
        sum += Vector3::Dot(a, Vector3::Cross(b, c)) / 6;
    }
    return sum;
}

// Counts sides of triangles without exactly one neighbour that runs the other way: holes, folds and turned triangles.
int OpenSides(const Mesh& mesh) {
    std::map<std::pair<uint32_t, uint32_t>, int> sides;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3)
        for (int k = 0; k < 3; ++k) ++sides[{mesh.triangles[i + k], mesh.triangles[i + (k + 1) % 3]}];
    int open = 0;
    for (auto& [side, count] : sides)
        if (count != 1 || !sides.contains({side.second, side.first})) ++open;
    return open;
}

}  // namespace

TEST(Solids, FramesAreClosedRoundTheirOpenings) {
    // A wall with a window of two overlapping openings, and a door that reaches the ground.
    const std::vector<Rect> openings{{0.5f, -0.2f, 1, 1}, {1, 0.5f, 0.7f, 0.6f}, {-1.5f, -9, 1, 9.6f}};
    const float area = 4 * 3 - (1 + 0.42f - 0.5f * 0.3f) - 1 * 2.1f;
    const Mesh wall = Solids::Frame({4, 3, 0.2f}, openings, 0.02f);
    EXPECT_EQ(wall.GetBounds().Size(), Vector3(4, 3, 0.2f));
    EXPECT_NEAR(Volume(wall), area * 0.2f, 0.02f);
    // Where edges meet in a mitre, several vertices share one place. They are joined here.
    Mesh joined = wall;
    for (uint32_t& corner : joined.triangles)
        for (uint32_t i = 0; i < corner; ++i)
            if ((wall.vertices[i] - wall.vertices[corner]).Length() < 1e-5f) corner = i;
    EXPECT_EQ(OpenSides(joined), 0);

    float left = 0;
    for (const Rect& rect : Solids::Around({4, 3}, openings)) {
        left += rect.width * rect.height;
        for (const Rect& opening : openings) EXPECT_FALSE(opening.Contains(rect.Center()));
    }
    EXPECT_NEAR(left, area, 1e-3f);
}

TEST(Solids, AreClosedFullSizeAndCurvedTheRightWay) {
    const std::vector<Vector2> vase{{0.3f, 0}, {0.5f, 0.5f}, {0.2f, 0.9f}, {0.35f, 1}};
    const std::vector<Vector3> straight{{0, 0, 0}, {0, 1, 0}, {0, 2, 0}}, bent{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}};
    const std::vector<float> thick{0.2f}, tapering{0.4f, 0.2f};
    const float pi = Pi;
    const struct {
        const char* name;
        Mesh mesh;
        Vector3 size;
        float volume;  // volume with sharp edges
        size_t mostTriangles;
    } cases[] = {
        {"box", Solids::Box({0.8f, 1.8f, 0.7f}), {0.8f, 1.8f, 0.7f}, 1.008f, 100},
        {"thin box", Solids::Box({2, 0.02f, 1}), {2, 0.02f, 1}, 0.04f, 50},
        {"box that is all edge", Solids::Box({1, 1, 1}, 9), {1, 1, 1}, pi / 6, 200},
        {"leaning box", Solids::Box({2, 1, 2}, 0.02f, {0.5f, 0.5f}), {2, 1, 2}, 7.0f / 3, 100},
        {"ramp", Solids::Wedge({2, 1, 4}, 0.01f), {2, 1, 4}, 4, 80},
        {"roof", Solids::Wedge({2, 1, 4}, 0.01f, 0), {2, 1, 4}, 4, 80},
        {"ball", Solids::Ball({1, 2, 3}), {1, 2, 3}, pi, 550},
        {"cylinder", Solids::Cylinder({0.6f, 1, 0.6f}), {0.6f, 1, 0.6f}, pi * 0.09f, 200},
        {"oval cylinder", Solids::Cylinder({1, 1, 2}), {1, 1, 2}, pi * 0.5f, 300},
        {"cone", Solids::Cone({1, 1, 1}, 0.01f), {1, 1, 1}, pi / 12, 200},
        {"blunt cone", Solids::Cone({1, 1, 1}, 0.01f, 0.5f), {1, 1, 1}, pi / 12 * 1.75f, 200},
        {"capsule", Solids::Capsule(0.4f, 1), {0.4f, 1, 0.4f}, pi * 0.04f * (0.6f + 0.8f / 3), 250},
        {"capsule as a ball", Solids::Capsule(1, 1), {1, 1, 1}, pi / 6, 250},
        {"torus", Solids::Torus(1, 0.2f), {1, 0.2f, 1}, 2 * pi * pi * 0.4f * 0.01f, 500},
        {"lathe", Solids::Lathe(vase), {1, 1, 1}, 0.5f, 500},
        {"tapering tube", Solids::Tube(straight, tapering), {0.4f, 2.3f, 0.4f}, 0.165f, 300},
        {"bent tube", Solids::Tube(bent, thick), {1.27f, 1.27f, 0.2f}, 0.068f, 300},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(OpenSides(c.mesh), 0);
        const Vector3 size = c.mesh.GetBounds().Size();
        EXPECT_NEAR(size.x, c.size.x, 0.04f * c.size.x);
        EXPECT_NEAR(size.y, c.size.y, 0.04f * c.size.y);
        EXPECT_NEAR(size.z, c.size.z, 0.04f * c.size.z);
        const float volume = Volume(c.mesh);
        EXPECT_GT(volume, 0.8f * c.volume);
        EXPECT_LT(volume, 1.02f * c.volume);
        EXPECT_LE(c.mesh.triangles.size() / 3, c.mostTriangles);
        for (size_t i = 0; i < c.mesh.triangles.size(); i += 3) {
            const uint32_t* corner = &c.mesh.triangles[i];
            const Vector3 a = c.mesh.vertices[corner[0]];
            const Vector3 front =
                Vector3::Cross(c.mesh.vertices[corner[1]] - a, c.mesh.vertices[corner[2]] - a).Normalized();
            for (int k = 0; k < 3; ++k) {
                const Vector3 normal = c.mesh.normals[corner[k]];
                EXPECT_NEAR(normal.Length(), 1, 1e-3f);
                EXPECT_GT(Vector3::Dot(front, normal), 0.2f);
            }
        }
    }
}

TEST(Solids, StayRoundHoweverLargeTheyAre) {
    EXPECT_EQ(Solids::Ball({1e18f, 1e18f, 1e18f}).vertices.size(), Solids::Ball({100, 100, 100}).vertices.size());
}
