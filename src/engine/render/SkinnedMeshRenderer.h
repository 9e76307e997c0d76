#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Matrix.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh whose vertices follow bones. Other shapes of the mesh can be blended in.
class SkinnedMeshRenderer : public Renderer {
public:
    MeshRef mesh;  // usually shared: give the renderer a copy of its own before changing it
    // In the order of the bone numbers in the mesh's weights. Mesh::bindPoses says how the bones stood when it was
    // modelled.
    std::vector<Ref<Transform>> bones;

    // How far a shape of the mesh is blended in, from 0 to 1. Unknown indices are ignored and read as 0.
    float BlendShape(int index) const;
    void SetBlendShape(int index, float weight);
    int FindBlendShape(std::string_view name) const;  // -1 when there is none

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    const MeshRef& Shape() const;       // the mesh with its shapes blended in
    std::vector<Matrix4> Skin() const;  // for each bone, from the mesh as modelled into the world

    std::vector<float> blendWeights;
    // Results of Shape and GetBounds, with the mesh and version that they were made from. Copies of the renderer share
    // them: they are replaced, never changed.
    mutable MeshRef shape, shapeOf, reachOf;
    mutable uint32_t shapeVersion = 0, reachVersion = 0;
    mutable std::vector<Bounds> reach;  // for each bone, the box round the vertices that it moves, as modelled
};

}  // namespace engine
