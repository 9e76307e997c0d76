#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh at the place of its object.
class MeshRenderer : public Renderer {
public:
    MeshRef mesh;  // usually shared: give the renderer a copy of its own before changing it

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    // The last computed bounds, and what they were computed from. A copied renderer computes them anew.
    struct Measure {
        MeshRef mesh;
        uint32_t meshVersion = 0, place = 0;
        Bounds inMesh, inWorld;

        Measure() = default;
        Measure(const Measure&) {}
    };
    mutable Measure measure;
};

}  // namespace engine
