#include "engine/render/ModelMesher.h"

#include <algorithm>
#include <cmath>

#include "engine/render/PicturePatterns.h"
#include "engine/render/Simplify.h"

namespace engine {

namespace {

struct Finish {
    bool glass;
    Color glow;
    std::string pattern;
    MaterialRef material;
};

MaterialRef FinishOf(const Model::Solid& solid, Color color) {
    static std::vector<Finish> finishes;  // for all worlds, like the meshes that have them
    const Color glow = solid.glow > 0 ? (color * solid.glow).WithAlpha(1) : Color::Black;
    for (const Finish& known : finishes)
        if (known.glass == solid.glass && known.glow == glow && known.pattern == solid.pattern) return known.material;
    auto material = std::make_shared<Material>(solid.glass ? "Glass" : "Paint");
    material->transparent = solid.glass;
    material->glow = glow;
    if (!solid.pattern.empty()) material->texture = DrawPattern(solid.pattern);
    finishes.push_back({solid.glass, glow, solid.pattern, material});
    return material;
}

}  // namespace

Mesh WrapInMetres(const Mesh& mesh) {
    Mesh wrapped;
    // A vertex shared by triangles that face different sides is doubled, once for each side.
    // Of a roof, the front is Above and the rear is Behind.
    enum Side { Above, Behind, Across, Ahead, SideCount };
    constexpr uint32_t none = ~0u;
    std::vector<uint32_t> newIndex(mesh.vertices.size() * SideCount, none);
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        Vector3 facing;
        for (int k = 0; k < 3; ++k) facing += mesh.normals[mesh.triangles[i + k]];
        const float forward = facing.z < -0.3f ? -1 : 1;  // -1 makes patterns point down on both sides of a roof
        facing = {std::abs(facing.x), std::abs(facing.y), std::abs(facing.z)};
        const Side side = facing.y > std::max(facing.x, facing.z) ? (forward > 0 ? Above : Behind)
                          : facing.x > facing.z                   ? Across
                                                                  : Ahead;
        for (int k = 0; k < 3; ++k) {
            const uint32_t from = mesh.triangles[i + k];
            uint32_t& index = newIndex[size_t(from) * SideCount + side];
            if (index == none) {
                index = uint32_t(wrapped.vertices.size());
                const Vector3 p = mesh.vertices[from];
                wrapped.vertices.push_back(p);
                wrapped.normals.push_back(mesh.normals[from]);
                wrapped.uv.push_back(side == Across  ? Vector2(p.z, -p.y)
                                     : side == Ahead ? Vector2(p.x, -p.y)
                                                     : Vector2(p.x, p.z * forward));
            }
            wrapped.triangles.push_back(index);
        }
    }
    return wrapped;
}

void ModelMesher::Add(const Model& model, const Model::Solid& solid, const ModelOptions& options, const Pose& place,
                      int bone) {
    const Color color = model.ColorOf(solid.color, options);
    const MaterialRef material = FinishOf(solid, color);
    auto part = std::ranges::find(parts, material, &Part::material);
    if (part == parts.end()) part = parts.insert(part, {material, {}});

    Mesh mesh = solid.MakeMesh();
    if (!solid.pattern.empty()) mesh = WrapInMetres(mesh);
    mesh.colors.assign(mesh.vertices.size(), solid.glass ? color.WithAlpha(0.45f) : color);
    if (bone >= 0) mesh.weights.assign(mesh.vertices.size(), {{bone, 0, 0, 0}, {1, 0, 0, 0}});
    part->mesh.Append(mesh, {place.position * options.scale, place.rotation}, Vector3::One * options.scale);
}

MeshRef ModelMesher::Finish(std::vector<MaterialRef>& materials) const {
    if (parts.empty()) return nullptr;
    auto mesh = std::make_shared<Mesh>();
    for (const Part& part : parts) {
        if (!materials.empty()) mesh->partStarts.push_back(uint32_t(mesh->triangles.size()));
        mesh->Append(part.mesh);
        materials.push_back(part.material);
    }
    Shrink(*mesh);
    return mesh;
}

}  // namespace engine
