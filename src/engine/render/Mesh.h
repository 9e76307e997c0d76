#pragma once

#include <atomic>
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

// Another shape of the same mesh, which can be blended in by degrees.
struct BlendShape {
    std::string name;
    std::vector<Vector3> offsets;  // one for each vertex
};

// A surface of triangles, as plain data, for drawing, mesh colliders and the navigation mesh. Lists other than vertices
// and triangles may be empty. Call Changed after writing to a mesh that is in use.
class Mesh {
public:
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uv;
    std::vector<ByteColor> colors;    // multiplied with the material's
    std::vector<uint32_t> triangles;  // three indices each, clockwise seen from the front
    std::vector<BoneWeights> weights;
    std::vector<BlendShape> blendShapes;
    // For each bone, from the mesh into the bone as it stood when the mesh was modelled.
    std::vector<Matrix4> bindPoses;
    std::vector<uint32_t> partStarts;  // where in `triangles` the second, third … material begins

    void Changed() {
        ++version;
        ++changes;
    }
    uint32_t Version() const { return version; }
    // The number of changes of all meshes together: physics looks for a changed mesh only after this has grown.
    static uint32_t Changes() { return changes; }

    // Empties all lists except partStarts. Called when the graphics processor has its copy and nothing but drawing
    // needs the mesh: see GraphicsSystem::TakeOver.
    void HandOver();
    bool IsHandedOver() const { return handedOver; }

    Bounds GetBounds() const;
    // Computes smooth normals from the triangles.
    void RecalculateNormals();
    // Adds another mesh, moved to the pose and scaled.
    void Append(const Mesh& other, const Pose& pose = {}, Vector3 scale = Vector3::One);

private:
    static inline std::atomic<uint32_t> changes = 0;

    uint32_t version = 1;
    bool handedOver = false;
    Bounds lastBounds;  // as measured before the lists were emptied
};

using MeshRef = std::shared_ptr<Mesh>;

}  // namespace engine
