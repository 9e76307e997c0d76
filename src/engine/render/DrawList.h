#pragma once

#include <span>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

// A corner of a triangle that is made anew each frame. The colour is sRGB and is multiplied with the material's.
struct DrawVertex {
    Vector3 position;  // in the world
    Vector3 normal = Vector3::Up;
    Vector2 uv;
    Color color;
};

// Collects what one camera draws: each renderer adds its meshes and triangles. Solid meshes also cast the sun's shadow.
class DrawList {
public:
    // Place and direction of the camera, for what always turns towards it.
    Pose viewer;

    // Adds a mesh at a place. The parts of the mesh (Mesh::partStarts) take the materials in order; those beyond the
    // last take that too. `skin` is for meshes with bones: for each bone, the matrix from the mesh as modelled into the
    // world. The renderer must keep mesh and materials until the picture is drawn.
    void Add(const MeshRef& mesh, const Matrix4& localToWorld, std::span<const MaterialRef> materials,
             const std::vector<Matrix4>* skin = nullptr);
    // Returns an empty list to fill with triangles for this frame: three vertices each, clockwise seen from the front.
    // It is valid until the next call. If the material is blended, the triangles fade over the last `fadesWithin`
    // metres before the surface behind them, at qualities that also darken corners.
    std::vector<DrawVertex>& Triangles(const MaterialRef& material, float fadesWithin = 0);

private:
    friend class SceneDrawer;

    struct MeshItem {
        const MeshRef* mesh;
        Matrix4 place;
        std::span<const MaterialRef> materials;  // null: plain white
        int firstBone;                           // in `bones`, or -1
        int renderer;
    };
    struct TriangleItem {
        MaterialRef material;
        std::vector<DrawVertex> vertices;
        int renderer;
        float fadesWithin;
    };

    void Clear() {
        meshes.clear();
        triangles.clear();
        bones.clear();
    }

    std::vector<MeshItem> meshes;
    std::vector<TriangleItem> triangles;
    std::vector<Matrix4> bones;
    int renderer = 0;  // number of the renderer that is adding its things
};

}  // namespace engine
