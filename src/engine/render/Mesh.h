#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/ByteColor.h"
#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"

namespace engine {

// Up to four bones that move a vertex, with weights that add up to 1.
struct BoneWeights {
    int bone[4] = {0, 0, 0, 0};
    float weight[4] = {0, 0, 0, 0};
};

// Another shape of the same mesh that can be blended in.
struct BlendShape {
    std::string name;
    std::vector<Vector3> offsets;  // one a vertex
};

// A surface of triangles, as plain data: drawing, mesh colliders and the navigation mesh read it. Lists other than
// vertices and triangles may be empty. Call Changed after writing to a mesh that is in use.
class Mesh {
public:
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uv;
    std::vector<ByteColor> colors;    // multiplied with the material's
    std::vector<uint32_t> triangles;  // three indices each, clockwise seen from the front
    std::vector<BoneWeights> weights;
    std::vector<BlendShape> blendShapes;
    std::vector<Matrix4> bindPoses;    // for each bone: from the mesh into the bone as it stood when modelled
    std::vector<uint32_t> partStarts;  // where in `triangles` the second, third … material begins

    void Changed() { ++version; }
    uint32_t Version() const { return version; }

    // When nothing but drawing needs them any more: forgets its lists, all but partStarts. See
    // GraphicsSystem::TakeOver.
    void HandOver();
    bool IsHandedOver() const { return handedOver; }

    Bounds GetBounds() const;
    // Smooth normals from the triangles.
    void RecalculateNormals();
    // Adds another mesh, moved to the pose and scaled.
    void Append(const Mesh& other, const Pose& pose = {}, Vector3 scale = Vector3::One);

private:
    uint32_t version = 1;
    bool handedOver = false;
    Bounds lastBounds;  // when it was handed over
};

using MeshRef = std::shared_ptr<Mesh>;

}  // namespace engine
