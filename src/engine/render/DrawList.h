#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

// A corner of a triangle that is made anew each frame. The colour is sRGB, multiplied with the material's.
struct DrawVertex {
    Vector3 position;  // in the world
    Vector3 normal = Vector3::Up;
    Vector2 uv;
    Color color;
};

// What one camera gets to draw. Renderers put themselves in. Solid meshes also cast the sun's shadow.
class DrawList {
public:
    // Where the picture is taken from: what faces the viewer turns by it.
    Pose viewer;

    // A mesh at a place. Its further parts (Mesh::partStarts) take the materials in order.
    // `skin` is for meshes with bones: for each bone, from the mesh as modelled into the world.
    void Add(const MeshRef& mesh, const Matrix4& localToWorld, const std::vector<MaterialRef>& materials,
             const std::vector<Matrix4>* skin = nullptr);
    // Triangles for this frame only: fill the list, three vertices each, clockwise seen from the front. Valid until
    // the next call. Whether they are blended is the material's business. What is can fade over the last metres before
    // the surface behind it, where corners are darkened too.
    std::vector<DrawVertex>& Triangles(const MaterialRef& material, float fadesWithin = 0);

private:
    friend class SceneDrawer;

    struct MeshItem {
        MeshRef mesh;
        int part;
        Matrix4 place;
        MaterialRef material;  // may be null: plain white
        int firstBone;         // in `bones`, or -1
        int renderer;
    };
    struct TriangleItem {
        MaterialRef material;
        std::vector<DrawVertex> vertices;
        int renderer;
        float fadesWithin;
    };

    std::vector<MeshItem> meshes;
    std::vector<TriangleItem> triangles;
    std::vector<Matrix4> bones;
    int renderer = 0;  // number of the one that is collecting
};

}  // namespace engine
