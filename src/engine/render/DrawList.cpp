#include "engine/render/DrawList.h"

#include <algorithm>

namespace engine {

void DrawList::Add(const MeshRef& mesh, const Matrix4& localToWorld, const std::vector<MaterialRef>& materials,
                   const std::vector<Matrix4>* skin) {
    const int firstBone = skin ? int(bones.size()) : -1;
    if (skin) bones.insert(bones.end(), skin->begin(), skin->end());
    for (int part = 0; part <= int(mesh->partStarts.size()); ++part) {
        // A mesh with more parts than the renderer has materials goes on with the last.
        MaterialRef material = materials.empty() ? nullptr : materials[std::min(size_t(part), materials.size() - 1)];
        meshes.push_back({mesh, part, localToWorld, std::move(material), firstBone, renderer});
    }
}

std::vector<DrawVertex>& DrawList::Triangles(const MaterialRef& material, float fadesWithin) {
    return triangles.emplace_back(TriangleItem{material, {}, renderer, fadesWithin}).vertices;
}

}  // namespace engine
