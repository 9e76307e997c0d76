#include "engine/render/Terrain.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/base/Transform.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/DrawList.h"
#include "engine/render/Frustum.h"
#include "engine/render/Graphics.h"
#include "engine/render/PicturePatterns.h"

namespace engine {

namespace {

constexpr int partCells = 25;  // cells a side of each mesh of the ground
constexpr int pieceCells = 8;
constexpr float patternSize = 6;  // metres until the ground's pattern repeats
// Seconds for which details are kept after the last camera was near: several cameras may look in turns.
constexpr double keepTime = 10;

}  // namespace

void Terrain::Resize(int newCells, Vector2 newSize) {
    cells = std::max(newCells, 1);
    size = newSize;
    const size_t corners = size_t(cells + 1) * (cells + 1);
    heights.assign(corners, 0);
    paint.assign(corners * layers.size(), 0);
    for (size_t i = 0; i < corners; ++i) paint[i * layers.size()] = 1;
    details.clear();
    holes.clear();
}

void Terrain::Wake() {
    if (!ground) Changed();
}

Vector3 Terrain::Corner(int x, int z) const {
    x = std::clamp(x, 0, cells);
    z = std::clamp(z, 0, cells);
    return {size.x * x / cells, heights[size_t(z) * (cells + 1) + x], size.y * z / cells};
}

Vector3 Terrain::CornerNormal(int x, int z) const {
    const Vector3 alongX = Corner(x + 1, z) - Corner(x - 1, z), alongZ = Corner(x, z + 1) - Corner(x, z - 1);
    return Vector3::Cross(alongZ, alongX).Normalized();
}

Color Terrain::CornerColor(int x, int z) const {
    Color sum = Color::Clear;
    const size_t first = (size_t(z) * (cells + 1) + x) * layers.size();
    for (size_t i = 0; i < layers.size(); ++i) sum = sum + layers[i].color * paint[first + i];
    return sum.a > 0 ? (sum * (1 / sum.a)).WithAlpha(1) : layers[0].color;
}

void Terrain::Changed() {
    const size_t corners = size_t(cells + 1) * (cells + 1);
    heights.resize(corners);
    paint.resize(corners * layers.size());
    if (!holes.empty()) holes.resize(size_t(cells) * cells);

    // This mesh is for the collider; the smaller ones below are drawn.
    ground = std::make_shared<Mesh>();
    ground->vertices.reserve(corners);
    ground->triangles.reserve(size_t(cells) * cells * 6);
    for (int z = 0; z <= cells; ++z)
        for (int x = 0; x <= cells; ++x) ground->vertices.push_back(Corner(x, z));
    for (int z = 0; z < cells; ++z)
        for (int x = 0; x < cells; ++x) {
            if (IsHole(x, z)) continue;
            const uint32_t a = uint32_t(z) * (cells + 1) + x, b = a + 1, c = a + cells + 1, d = c + 1;
            ground->triangles.insert(ground->triangles.end(), {a, c, d, a, d, b});
        }
    bounds = ground->GetBounds();
    // The ground is drawn in parts, as most of them are out of sight.
    shownGround.clear();
    for (int z = 0; z < cells; z += partCells)
        for (int x = 0; x < cells; x += partCells) {
            shownGround.push_back(PartOfGround(x, z));
            Graphics().TakeOver(shownGround.back());
        }

    pieces.clear();
    const int along = (cells + pieceCells - 1) / pieceCells;
    for (int z = 0; z < along; ++z)
        for (int x = 0; x < along; ++x) {
            const Vector3 low = Corner(x * pieceCells, z * pieceCells);
            const Vector3 high = Corner((x + 1) * pieceCells, (z + 1) * pieceCells);
            pieces.push_back({Bounds::FromMinMax(low.WithY(bounds.Min().y), high.WithY(bounds.Max().y)), {}});
        }

    if (materials.empty()) {
        materials = {std::make_shared<Material>("Ground")};
        materials[0]->texture = DrawPattern("grass", 1, 512);
    }
    auto* collider = GetComponent<MeshCollider>();
    if (!collider) collider = &gameObject.AddComponent<MeshCollider>();
    collider->SetMesh(ground);
}

MeshRef Terrain::PartOfGround(int fromX, int fromZ) const {
    auto part = std::make_shared<Mesh>();
    const int toX = std::min(fromX + partCells, cells), toZ = std::min(fromZ + partCells, cells);
    const uint32_t row = toX - fromX + 1;
    for (int z = fromZ; z <= toZ; ++z)
        for (int x = fromX; x <= toX; ++x) {
            const Vector3 corner = Corner(x, z);
            part->vertices.push_back(corner);
            part->normals.push_back(CornerNormal(x, z));
            part->uv.push_back({corner.x / patternSize, corner.z / patternSize});
            part->colors.push_back(CornerColor(x, z));
            if (x == toX || z == toZ || IsHole(x, z)) continue;
            const uint32_t a = uint32_t(part->vertices.size()) - 1, b = a + 1, c = a + row, d = c + 1;
            part->triangles.insert(part->triangles.end(), {a, c, d, a, d, b});
        }
    return part;
}

Terrain::Place Terrain::PlaceOf(Vector3 position) const {
    const Vector3 local = transform.InverseTransformPoint(position);
    const float x = std::clamp(local.x / size.x, 0.0f, 1.0f) * cells,
                z = std::clamp(local.z / size.y, 0.0f, 1.0f) * cells;
    Place place{std::min(int(x), cells - 1), std::min(int(z), cells - 1), 0, 0};
    place.tx = x - place.x;
    place.tz = z - place.z;
    return place;
}

float Terrain::HeightIn(const Place& place) const {
    // Each cell is two triangles; the height is that on the one at this place.
    const float a = Corner(place.x, place.z).y, d = Corner(place.x + 1, place.z + 1).y;
    if (place.tz > place.tx) {
        const float c = Corner(place.x, place.z + 1).y;
        return a + (c - a) * place.tz + (d - c) * place.tx;
    }
    const float b = Corner(place.x + 1, place.z).y;
    return a + (b - a) * place.tx + (d - b) * place.tz;
}

float Terrain::HeightAt(Vector3 position) const {
    const Vector3 local = transform.InverseTransformPoint(position);
    return transform.TransformPoint(local.WithY(HeightIn(PlaceOf(position)))).y;
}

Vector3 Terrain::NormalAt(Vector3 position) const {
    const Place place = PlaceOf(position);
    const Vector3 a = Corner(place.x, place.z), d = Corner(place.x + 1, place.z + 1);
    const Vector3 normal = place.tz > place.tx ? Vector3::Cross(Corner(place.x, place.z + 1) - a, d - a)
                                               : Vector3::Cross(d - a, Corner(place.x + 1, place.z) - a);
    return transform.TransformDirection(normal.Normalized());
}

int Terrain::LayerAt(Vector3 position) const {
    const Place place = PlaceOf(position);
    const auto first = paint.begin() + (size_t(place.z) * (cells + 1) + place.x) * layers.size();
    return int(std::max_element(first, first + layers.size()) - first);
}

void Terrain::KeepClear(std::vector<Bounds> boxes) {
    const auto key = [](const Bounds& box) {
        const auto& [center, extents] = box;
        return std::tuple(center.x, center.y, center.z, extents.x, extents.y, extents.z);
    };
    std::ranges::sort(boxes, {}, key);
    std::vector<Bounds> changed;
    std::ranges::set_symmetric_difference(boxes, clear, std::back_inserter(changed), {}, key, key);
    for (const Bounds& box : changed) {
        const Bounds local{transform.InverseTransformPoint(box.center), box.extents.WithY(INFINITY)};
        for (Piece& piece : pieces)
            if (piece.bounds.Intersects(local)) piece.details.clear();
    }
    clear = std::move(boxes);
}

MeshRef Terrain::MakeDetails(const Detail& detail, int pieceX, int pieceZ) const {
    auto mesh = std::make_shared<Mesh>();
    const auto isClear = [&](Vector3 position) {
        constexpr float tall = 0.5f;  // metres; boxes higher above the ground leave room for the details
        const Vector3 place = transform.TransformPoint(position);
        return std::ranges::any_of(clear, [&](const Bounds& box) {
            const Vector3 low = box.Min(), high = box.Max();
            return place.x > low.x && place.x < high.x && place.z > low.z && place.z < high.z && place.y < high.y &&
                   place.y + tall > low.y;
        });
    };
    for (int z = pieceZ * pieceCells; z < std::min((pieceZ + 1) * pieceCells, cells); ++z)
        for (int x = pieceX * pieceCells; x < std::min((pieceX + 1) * pieceCells, cells); ++x) {
            const size_t cell = size_t(z) * cells + x;
            if (cell >= detail.counts.size() || IsHole(x, z)) continue;
            RandomSource random(cell * 31 + detail.name.size());  // gives the same numbers each time
            for (int i = 0; i < detail.counts[cell]; ++i) {
                const Place place{x, z, random.Value(), random.Value()};
                const Vector3 position{(x + place.tx) * size.x / cells, HeightIn(place),
                                       (z + place.tz) * size.y / cells};
                const float yaw = random.Range(0.0f, 360.0f), scale = random.Range(0.75f, 1.3f);
                if (isClear(position)) continue;
                mesh->Append(*detail.mesh, {position, Quaternion::Euler(0, yaw, 0)}, Vector3::One * scale);
            }
        }
    return mesh;
}

Bounds Terrain::GetBounds() const { return Transformed(bounds, transform.LocalToWorld()); }

void Terrain::Collect(DrawList& list) {
    if (!ground) return;
    for (const MeshRef& part : shownGround) list.Add(part, transform.LocalToWorld(), materials);
    if (details.empty()) return;
    const Vector3 viewer = transform.InverseTransformPoint(list.viewer.position);
    const Vector3 forward = transform.InverseTransformDirection(list.viewer.rotation * Vector3::Forward);
    const int along = (cells + pieceCells - 1) / pieceCells;
    const double now = Time().RealNow();
    for (int i = 0; i < int(pieces.size()); ++i) {
        Piece& piece = pieces[i];
        if (Vector3::Distance(piece.bounds.ClosestPoint(viewer), viewer) > detailDistance) {
            if (now > piece.lastNear + keepTime) piece.details.clear();
            continue;
        }
        piece.lastNear = now;
        if (Vector3::Dot(piece.bounds.center - viewer, forward) < -piece.bounds.extents.Length()) continue;
        if (piece.details.empty())
            for (const Detail& detail : details) piece.details.push_back(MakeDetails(detail, i % along, i / along));
        for (const MeshRef& mesh : piece.details)
            if (!mesh->vertices.empty()) list.Add(mesh, transform.LocalToWorld(), {});
    }
}

}  // namespace engine
