#pragma once

#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Model.h"

namespace engine {

// Gives a mesh texture coordinates in metres, seen straight from the side that each triangle faces, so that a pattern
// runs on across solids that touch.
Mesh WrapInMetres(const Mesh& mesh);

// Joins the solids of one or several models into a mesh with a part for each finish: paint, glass, glow, patterns.
class ModelMesher {
public:
    // `place` is where the solid's part stands in the mesh, `bone` the one that carries it, if the mesh has bones.
    void Add(const Model& model, const Model::Solid& solid, const ModelOptions& options, const Pose& place = {},
             int bone = -1);

    // Null when nothing was added. The materials are shared by everything of the same finish.
    MeshRef Finish(std::vector<MaterialRef>& materials) const;

private:
    struct Part {
        MaterialRef material;
        Mesh mesh;
    };
    std::vector<Part> parts;
};

}  // namespace engine
