#pragma once

#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Model.h"

namespace engine {

// Returns the mesh with texture coordinates in metres, as seen straight from the side that each triangle faces, so that
// a pattern runs on across solids that touch.
Mesh WrapInMetres(const Mesh& mesh);

// Joins the solids of one or several models into a mesh with one part for each finish: paint, glass, glow, patterns.
class ModelMesher {
public:
    // `place` is where the solid's part stands in the mesh; `bone` is the bone that carries it, or -1.
    void Add(const Model& model, const Model::Solid& solid, const ModelOptions& options, const Pose& place = {},
             int bone = -1);

    // Returns null when nothing was added. Everything of the same finish shares one material.
    MeshRef Finish(std::vector<MaterialRef>& materials) const;

private:
    struct Part {
        MaterialRef material;
        Mesh mesh;
    };
    std::vector<Part> parts;
};

}  // namespace engine
