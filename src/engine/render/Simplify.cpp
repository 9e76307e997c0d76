#include "engine/render/Simplify.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/render/Vertex.h"

namespace engine {

void DropUnused(Mesh& mesh) {
    constexpr uint32_t unused = ~0u;
    std::vector<uint32_t> newIndex(mesh.vertices.size(), unused), kept;
    for (uint32_t& index : mesh.triangles) {
        if (newIndex[index] == unused) {
            newIndex[index] = uint32_t(kept.size());
            kept.push_back(index);
        }
        index = newIndex[index];
    }
    auto keep = [&](auto& list) {
        if (list.empty()) return;
        std::remove_reference_t<decltype(list)> left;
        left.reserve(kept.size());
        for (uint32_t index : kept) left.push_back(list[index]);
        list = std::move(left);
    };
    keep(mesh.vertices);
    keep(mesh.normals);
    keep(mesh.uv);
    keep(mesh.colors);
    keep(mesh.weights);
    mesh.triangles.shrink_to_fit();
}

void Shrink(Mesh& mesh) {
    mesh.vertices.shrink_to_fit();
    mesh.normals.shrink_to_fit();
    mesh.uv.shrink_to_fit();
    mesh.colors.shrink_to_fit();
    mesh.weights.shrink_to_fit();
    mesh.triangles.shrink_to_fit();
}

// Merges all vertices within a cell of a grid, and drops triangles that shrink to a line. Vertices whose sides face
// different ways, or whose colour or place in the pattern differs, stay separate at the same place, so that neither
// cracks nor smears appear.
Mesh Simplified(const Mesh& mesh, float size) {
    struct Corner {
        int place;
        uint32_t color;
        int side;
        int32_t patternX, patternY;
        bool operator==(const Corner&) const = default;
    };
    struct Hash {
        size_t operator()(const Corner& c) const {
            size_t hash = (size_t(c.place) * 0x9E3779B1u ^ c.color) * 0x85EBCA77u + c.side;
            return (hash ^ uint32_t(c.patternX)) * 0x9E3779B1u ^ uint32_t(c.patternY) * 0xC2B2AE35u;
        }
    };
    const size_t count = mesh.vertices.size();
    std::unordered_map<uint64_t, int> cells;
    std::vector<int> placeOf(count), members;
    std::vector<Vector3> places;
    for (size_t i = 0; i < count; ++i) {
        const Vector3 v = mesh.vertices[i] / size;
        auto bits = [](float at) { return uint64_t(int64_t(std::floor(at)) & 0x1fffff); };
        const auto [cell, isNew] = cells.try_emplace(bits(v.x) | bits(v.y) << 21 | bits(v.z) << 42, int(places.size()));
        if (isNew) {
            places.emplace_back();
            members.push_back(0);
        }
        placeOf[i] = cell->second;
        places[cell->second] += mesh.vertices[i];
        ++members[cell->second];
    }
    for (size_t i = 0; i < places.size(); ++i) places[i] /= float(members[i]);

    // Patterns are wrapped in metres, so merged vertices lie no further apart in the pattern than in the mesh.
    const float patternCell = std::max(2 * size, 0.02f);
    Mesh result;
    std::vector<int> merged;
    std::unordered_map<Corner, uint32_t, Hash> corners;
    std::vector<uint32_t> newIndex(count);
    for (size_t i = 0; i < count; ++i) {
        const Vector3 normal = i < mesh.normals.size() ? mesh.normals[i] : Vector3::Up;
        int axis = 0;
        for (int other : {1, 2})
            if (std::abs(normal[other]) > std::abs(normal[axis])) axis = other;
        const Vector2 uv = i < mesh.uv.size() ? mesh.uv[i] : Vector2();
        const Corner corner{placeOf[i], i < mesh.colors.size() ? mesh.colors[i].bits : 0, axis * 2 + (normal[axis] < 0),
                            int32_t(std::lround(uv.x / patternCell)), int32_t(std::lround(uv.y / patternCell))};
        const auto [found, isNew] = corners.try_emplace(corner, uint32_t(result.vertices.size()));
        newIndex[i] = found->second;
        if (!isNew) {
            result.normals[found->second] += normal;
            if (i < mesh.uv.size()) result.uv[found->second] += uv;
            ++merged[found->second];
            continue;
        }
        merged.push_back(1);
        result.vertices.push_back(places[placeOf[i]]);
        result.normals.push_back(normal);
        if (i < mesh.uv.size()) result.uv.push_back(uv);
        if (i < mesh.colors.size()) result.colors.push_back(mesh.colors[i]);
        if (i < mesh.weights.size()) result.weights.push_back(mesh.weights[i]);
    }
    for (Vector3& normal : result.normals) normal = normal.Normalized();
    for (size_t i = 0; i < result.uv.size(); ++i) result.uv[i] = result.uv[i] / float(merged[i]);

    size_t part = 0;
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        for (; part < mesh.partStarts.size() && mesh.partStarts[part] <= i; ++part)
            result.partStarts.push_back(uint32_t(result.triangles.size()));
        const uint32_t* t = &mesh.triangles[i];
        if (std::max({t[0], t[1], t[2]}) >= count) continue;
        const int a = placeOf[t[0]], b = placeOf[t[1]], c = placeOf[t[2]];
        if (a == b || b == c || c == a) continue;
        for (int k = 0; k < 3; ++k) result.triangles.push_back(newIndex[t[k]]);
    }
    result.partStarts.resize(mesh.partStarts.size(), uint32_t(result.triangles.size()));
    DropUnused(result);
    return result;
}

}  // namespace engine
