#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh at the place of its object.
class MeshRenderer : public Renderer {
public:
    MeshRef mesh;

    // The mesh for writing: the first call replaces it by a copy that belongs to this renderer.
    Mesh& OwnMesh();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    const Mesh* own = nullptr;
    mutable const Mesh* measured = nullptr;  // what `bounds` was taken from
    mutable uint32_t measuredVersion = 0, measuredPlace = 0;
    mutable Bounds bounds;
};

}  // namespace engine
