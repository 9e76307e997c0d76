#include "engine/render/Mesh.h"

namespace engine {

Bounds Mesh::GetBounds() const {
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
        // Not normalised: a large triangle counts for more.
        const Vector3 normal = Vector3::Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
        for (uint32_t corner : {a, b, c}) normals[corner] += normal;
    }
    for (Vector3& normal : normals) normal = normal.Normalized();
}

void Mesh::Append(const Mesh& other, const Pose& pose, Vector3 scale) {
    const auto first = uint32_t(vertices.size());
    const size_t count = other.vertices.size();
    // Lists that only one of the two has are filled up, so that they stay in step.
    auto fill = [&](auto& list, const auto& more, auto missing) {
        if (list.empty() && more.empty()) return;
        list.resize(first, missing);
        list.insert(list.end(), more.begin(), more.end());
        list.resize(first + count, missing);
    };
    for (Vector3 vertex : other.vertices)
        vertices.push_back(pose.position + pose.rotation * Vector3::Scale(vertex, scale));
    fill(normals, other.normals, Vector3::Up);
    const Vector3 inverse{1 / scale.x, 1 / scale.y, 1 / scale.z};
    for (size_t i = first; i < normals.size(); ++i)
        normals[i] = (pose.rotation * Vector3::Scale(normals[i], inverse)).Normalized();
    fill(uv, other.uv, Vector2::Zero);
    fill(colors, other.colors, Color::White);
    fill(weights, other.weights, BoneWeights());
    // A mirrored part would show its back.
    const bool mirrored = scale.x * scale.y * scale.z < 0;
    for (size_t i = 0; i + 2 < other.triangles.size(); i += 3) {
        triangles.push_back(first + other.triangles[i]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 2 : 1)]);
        triangles.push_back(first + other.triangles[i + (mirrored ? 1 : 2)]);
    }
    Changed();
}

}  // namespace engine
