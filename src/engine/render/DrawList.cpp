#include "engine/render/DrawList.h"

namespace engine {

void DrawList::Add(const MeshRef& mesh, const Matrix4& localToWorld, std::span<const MaterialRef> materials,
                   const std::vector<Matrix4>* skin) {
    meshes.push_back({&mesh, localToWorld, materials, skin ? int(bones.size()) : -1, renderer});
    if (skin) bones.insert(bones.end(), skin->begin(), skin->end());
}

std::vector<DrawVertex>& DrawList::Triangles(const MaterialRef& material, float fadesWithin) {
    return triangles.emplace_back(TriangleItem{material, {}, renderer, fadesWithin}).vertices;
}

}  // namespace engine
