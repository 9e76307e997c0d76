#include "engine/render/Mesh.h"

#include <utility>

namespace engine {

void Mesh::HandOver() {
    lastBounds = GetBounds();
    handedOver = true;
    const auto free = [](auto&... lists) { (std::remove_reference_t<decltype(lists)>().swap(lists), ...); };
    free(vertices, normals, uv, colors, triangles);
}

Bounds Mesh::GetBounds() const {
    if (handedOver) return lastBounds;
    if (vertices.empty()) return {};
    Vector3 low = vertices[0], high = vertices[0];
    for (Vector3 vertex : vertices) {
        low = Vector3::Min(low, vertex);
        high = Vector3::Max(high, vertex);
    }
    return Bounds::FromMinMax(low, high);
}

void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), Vector3::Zero);
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        // The normal is not normalised, so that a large triangle counts for more.
        const Vector3 normal = Vector3::Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
        for (uint32_t corner : {a, b, c}) normals[corner] += normal;
    }
    for (Vector3& normal : normals) normal = normal.Normalized();
}

void Mesh::Append(const Mesh& other, const Pose& pose, Vector3 scale) {
    const auto first = uint32_t(vertices.size());
    const size_t count = other.vertices.size();
    // A list that only one of the two meshes has is filled up with defaults, so that it still has one value for each
    // vertex.
    auto fill = [&](auto& list, const auto& more, auto missing) {
        if (list.empty() && more.empty()) return;
        list.resize(first, missing);
        list.insert(list.end(), more.begin(), more.end());
        list.resize(first + count, missing);
    };
    fill(vertices, other.vertices, Vector3::Zero);
    fill(normals, other.normals, Vector3::Up);
    // Whole maps are put together here, so this skips the work for parts that are not scaled, turned or moved.
    const Quaternion& turn = pose.rotation;
    const bool keepsSize = scale.x == 1 && scale.y == 1 && scale.z == 1;
    const bool turns = turn.x != 0 || turn.y != 0 || turn.z != 0;
    if (!keepsSize || turns || pose.position.SqrLength() > 0) {
        const Vector3 inverse{1 / scale.x, 1 / scale.y, 1 / scale.z};
        for (size_t i = first; i < vertices.size(); ++i)
            vertices[i] = pose.position + pose.rotation * Vector3::Scale(vertices[i], scale);
        for (size_t i = first; i < normals.size(); ++i)
            normals[i] = keepsSize ? pose.rotation * normals[i]
                                   : (pose.rotation * Vector3::Scale(normals[i], inverse)).Normalized();
    }
    fill(uv, other.uv, Vector2::Zero);
    fill(colors, other.colors, ByteColor());
    fill(weights, other.weights, BoneWeights());
    // Mirroring turns the front of each triangle to the back, so two of its corners change places.
    const bool mirrored = scale.x * scale.y * scale.z < 0;
    const size_t firstIndex = triangles.size();
    triangles.insert(triangles.end(), other.triangles.begin(), other.triangles.end() - other.triangles.size() % 3);
    for (size_t i = firstIndex; i < triangles.size(); ++i) triangles[i] += first;
    for (size_t i = firstIndex; mirrored && i < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
    Changed();
}

}  // namespace engine
