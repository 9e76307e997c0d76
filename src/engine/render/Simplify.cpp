#include "engine/render/Simplify.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

#include "engine/render/Vertex.h"

namespace engine {

namespace {

// Numbers keys from 0 in the order in which they come. Equal keys get the same number.
template <class Key, class Hash> class Numbering {
public:
    explicit Numbering(size_t mostKeys) : slots(std::bit_ceil(mostKeys * 2 + 1), -1) {}

    // Returns the number, and whether the key is new.
    std::pair<int, bool> Add(const Key& key) {
        const size_t last = slots.size() - 1;
        size_t at = Hash()(key) & last;
        for (; slots[at] >= 0; at = (at + 1) & last)
            if (keys[size_t(slots[at])] == key) return {slots[at], false};
        slots[at] = int(keys.size());
        keys.push_back(key);
        return {slots[at], true};
    }

private:
    std::vector<int> slots;  // -1: free
    std::vector<Key> keys;
};

}  // namespace

void TakeUsed(Mesh& mesh, const Mesh& from) {
    constexpr uint32_t unused = ~0u;
    std::vector<uint32_t> newIndex(from.vertices.size(), unused), kept;
    for (uint32_t& index : mesh.triangles) {
        if (newIndex[index] == unused) {
            newIndex[index] = uint32_t(kept.size());
            kept.push_back(index);
        }
        index = newIndex[index];
    }
    auto take = [&](auto& list, const auto& all) {
        if (all.empty()) return;
        std::remove_reference_t<decltype(list)> taken;
        taken.reserve(kept.size());
        for (uint32_t index : kept) taken.push_back(all[index]);
        list = std::move(taken);
    };
    take(mesh.vertices, from.vertices);
    take(mesh.normals, from.normals);
    take(mesh.uv, from.uv);
    take(mesh.colors, from.colors);
    take(mesh.weights, from.weights);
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
std::optional<Mesh> Simplified(const Mesh& mesh, float size, size_t mostCorners) {
    struct Corner {
        int place;
        uint32_t color;
        int side;
        int32_t patternX, patternY;
        bool operator==(const Corner&) const = default;
    };
    struct Hash {
        size_t operator()(uint64_t cell) const { return (cell * 0x9E3779B97F4A7C15u) >> 32; }
        size_t operator()(const Corner& c) const {
            size_t hash = (size_t(c.place) * 0x9E3779B1u ^ c.color) * 0x85EBCA77u + c.side;
            hash = (hash ^ uint32_t(c.patternX)) * 0x9E3779B1u ^ uint32_t(c.patternY) * 0xC2B2AE35u;
            return hash ^ hash >> 29;
        }
    };
    const size_t count = mesh.vertices.size();
    Numbering<uint64_t, Hash> cells(count);
    std::vector<int> placeOf(count), members;
    std::vector<Vector3> places;
    for (size_t i = 0; i < count; ++i) {
        const Vector3 v = mesh.vertices[i] / size;
        // No border of cells lies on the middle plane of a mesh, whose vertices rounding puts on either side.
        auto bits = [](float at) { return uint64_t(int64_t(std::floor(at + 0.001f)) & 0x1fffff); };
        const auto [cell, isNew] = cells.Add(bits(v.x) | bits(v.y) << 21 | bits(v.z) << 42);
        if (isNew) {
            places.emplace_back();
            members.push_back(0);
        }
        placeOf[i] = cell;
        places[cell] += mesh.vertices[i];
        ++members[cell];
    }
    const auto remains = [&](size_t triangle) {
        const uint32_t* t = &mesh.triangles[triangle];
        if (std::max({t[0], t[1], t[2]}) >= count) return false;
        const int a = placeOf[t[0]], b = placeOf[t[1]], c = placeOf[t[2]];
        return a != b && b != c && c != a;
    };
    size_t left = 0;
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) left += remains(i) ? 3 : 0;
    if (left >= mostCorners) return {};
    for (size_t i = 0; i < places.size(); ++i) places[i] /= float(members[i]);

    // Patterns are wrapped in metres, so merged vertices lie no further apart in the pattern than in the mesh.
    const float patternCell = std::max(2 * size, 0.02f);
    Mesh result;
    std::vector<int> merged;
    Numbering<Corner, Hash> corners(count);
    std::vector<uint32_t> newIndex(count);
    for (size_t i = 0; i < count; ++i) {
        const Vector3 normal = i < mesh.normals.size() ? mesh.normals[i] : Vector3::Up;
        int axis = 0;
        for (int other : {1, 2})
            if (std::abs(normal[other]) > std::abs(normal[axis])) axis = other;
        const Vector2 uv = i < mesh.uv.size() ? mesh.uv[i] : Vector2();
        const Corner corner{placeOf[i], i < mesh.colors.size() ? mesh.colors[i].bits : 0, axis * 2 + (normal[axis] < 0),
                            Nearest(uv.x / patternCell), Nearest(uv.y / patternCell)};
        const auto [found, isNew] = corners.Add(corner);
        newIndex[i] = uint32_t(found);
        if (!isNew) {
            result.normals[found] += normal;
            if (i < mesh.uv.size()) result.uv[found] += uv;
            ++merged[found];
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
        if (!remains(i)) continue;
        for (int k = 0; k < 3; ++k) result.triangles.push_back(newIndex[mesh.triangles[i + k]]);
    }
    result.partStarts.resize(mesh.partStarts.size(), uint32_t(result.triangles.size()));
    TakeUsed(result, result);
    return result;
}

}  // namespace engine
