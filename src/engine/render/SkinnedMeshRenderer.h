#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Matrix.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh whose vertices follow bones, with shapes that can be blended in.
class SkinnedMeshRenderer : public Renderer {
public:
    MeshRef mesh;
    // In the order that the mesh's weights count them. Mesh::bindPoses says how they stood when it was modelled.
    std::vector<Ref<Transform>> bones;

    // By the name or number of a blend shape, 0 to 1. Unknown ones are ignored and read as 0.
    float BlendShape(int index) const;
    void SetBlendShape(int index, float weight);
    int FindBlendShape(std::string_view name) const;  // -1 when there is none

    // The mesh for writing: the first call replaces it by a copy that belongs to this renderer.
    Mesh& OwnMesh();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    std::vector<Matrix4> Skin() const;  // for each bone, from the mesh as modelled into the world

    const Mesh* own = nullptr;
    std::vector<float> blendWeights;
    MeshRef blended;  // the mesh with its shapes blended in, made when it is first drawn
    const Mesh* blendedFrom = nullptr;
    uint32_t blendedVersion = 0;
};

}  // namespace engine
