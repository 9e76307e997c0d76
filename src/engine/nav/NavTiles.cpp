#include "engine/nav/NavTiles.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "engine/nav/NavTileStore.h"

namespace engine::detail {

// Triangles that are clockwise in our left-handed world have the upward normals that the library looks for: it only
// calculates, whatever hand the axes have.

NavRegion::NavRegion(const Matrix4& place, Vector3 center, Vector3 size, int area) : area(area) {
    std::vector<Vector3> corners;
    for (int i = 0; i < 8; ++i) {
        const Vector3 side{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
        corners.push_back(place.Point(center + Vector3::Scale(size, side)));
    }
    low = high = corners[0].y;
    for (const Vector3 corner : corners) {
        low = std::min(low, corner.y);
        high = std::max(high, corner.y);
    }
    // Goes round the outside of all corners, seen from above: from each to the one that has no other further to the
    // side.
    size_t first = 0;
    for (size_t i = 1; i < corners.size(); ++i)
        if (corners[i].x < corners[first].x || (corners[i].x == corners[first].x && corners[i].z < corners[first].z))
            first = i;
    size_t at = first;
    do {
        outline.push_back(corners[at]);
        size_t next = at == 0 ? 1 : 0;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector3 way = corners[next] - corners[at], other = corners[i] - corners[at];
            const float turn = way.x * other.z - way.z * other.x;
            const float distance = Vector2(other.x, other.z).SqrLength();
            if (turn > 1e-6f || (turn > -1e-6f && distance > Vector2(way.x, way.z).SqrLength())) next = i;
        }
        at = next;
    } while ((corners[at].WithY(0) - corners[first].WithY(0)).SqrLength() > 1e-8f && outline.size() < corners.size());
}

Bounds NavRegion::GetBounds() const {
    Bounds bounds{outline.front().WithY(low), {}};
    for (const Vector3 point : outline) bounds.Encapsulate(point.WithY(high));
    return bounds;
}

void NavGround::SortIntoTiles() {
    tiles.clear();
    columns = rows = 0;
    if (triangles.empty() && solids.empty()) return;
    Bounds all = triangles.empty() ? solids[0].RoughBounds({}) : Bounds{vertices[triangles[0]], {}};
    for (const int index : triangles) all.Encapsulate(vertices[index]);
    for (const Solid& solid : solids) all.Encapsulate(solid.RoughBounds({}));
    const Vector3 size = all.Size();
    // Fine enough for a door of a metre, coarser on very large maps.
    cell = std::clamp(std::max(size.x, size.z) / 4000, 0.175f, 0.5f);
    cellHeight = std::max(0.05f, size.y / 8000);
    // Keeps the ground from lying on the edge between two steps of height.
    corner = all.Min() - Vector3(0, 1.5f * cellHeight, 0);
    // The path finder has 22 bits for tiles and the polygons in them.
    for (tileCells = 96;; tileCells *= 2) {
        columns = std::max(1, int(std::ceil(size.x / TileSize())));
        rows = std::max(1, int(std::ceil(size.z / TileSize())));
        if (columns * rows <= 1 << 13) break;
    }
    tiles.resize(size_t(columns) * rows);
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        Bounds bounds{vertices[triangles[i]], {}};
        bounds.Encapsulate(vertices[triangles[i + 1]]);
        bounds.Encapsulate(vertices[triangles[i + 2]]);
        for (const int tile : TilesAround(bounds)) tiles[tile].triangles.push_back(int(i));
    }
    for (size_t i = 0; i < solids.size(); ++i)
        for (const int tile : TilesAround(solids[i].RoughBounds({}))) {
            constexpr int usual = 12;  // triangles of a box
            int parts = 0;
            solids[i].VisitParts({}, Around(tile), [&](const Solid&, const Pose&) { ++parts; });
            if (parts == 0) continue;
            tiles[tile].solids.push_back(int(i));
            tiles[tile].work += parts * usual;
        }
    // The lists are kept for as long as the map, so they give back spare memory.
    for (Tile& tile : tiles) {
        tile.work += int(tile.triangles.size());
        tile.triangles.shrink_to_fit();
        tile.solids.shrink_to_fit();
    }
}

std::vector<Vector3> NavGround::TrianglesIn(int tile) const {
    std::vector<Vector3> corners;
    for (const int first : tiles[tile].triangles)
        for (int i = 0; i < 3; ++i) corners.push_back(vertices[triangles[first + i]]);
    const Bounds around = Around(tile);
    std::vector<Vector3> points;
    std::vector<uint32_t> sides;
    for (const int solid : tiles[tile].solids)
        solids[solid].VisitParts({}, around, [&](const Solid& part, const Pose& frame) {
            points.clear();
            sides.clear();
            part.AppendTriangles(frame, points, sides);
            for (size_t i = 0; i < sides.size(); i += 3) {
                Bounds bounds{points[sides[i]], {}};
                bounds.Encapsulate(points[sides[i + 1]]);
                bounds.Encapsulate(points[sides[i + 2]]);
                if (!around.Intersects(bounds)) continue;  // another side of a large box
                for (int k = 0; k < 3; ++k) corners.push_back(points[sides[i + k]]);
            }
        });
    return corners;
}

Vector3 NavGround::MiddleOf(int tile) const {
    return corner + Vector3(float(tile % columns) + 0.5f, 0, float(tile / columns) + 0.5f) * TileSize();
}

int NavGround::TileAt(Vector3 point) const {
    if (tiles.empty()) return -1;
    const float column = std::floor((point.x - corner.x) / TileSize()),
                row = std::floor((point.z - corner.z) / TileSize());
    if (column < 0 || row < 0 || column >= float(columns) || row >= float(rows)) return -1;
    return int(row) * columns + int(column);
}

std::vector<int> NavGround::TilesAround(const Bounds& bounds) const {
    std::vector<int> found;
    if (tiles.empty()) return found;
    const float edge = walker.radius + 4 * cell;  // a tile also looks at its neighbours' margins
    const auto index = [&](float place, int count) {
        return std::clamp(int(std::floor(place / TileSize())), 0, count - 1);
    };
    const Vector3 low = bounds.Min() - corner, high = bounds.Max() - corner;
    for (int row = index(low.z - edge, rows); row <= index(high.z + edge, rows); ++row)
        for (int column = index(low.x - edge, columns); column <= index(high.x + edge, columns); ++column)
            found.push_back(row * columns + column);
    return found;
}

Bounds NavGround::Around(int tile) const {
    const float size = TileSize(), edge = walker.radius + 5 * cell;
    constexpr float anyHeight = 1e5f;
    return {MiddleOf(tile), {size / 2 + edge, anyHeight, size / 2 + edge}};
}

void NavTile::Free::operator()(unsigned char* data) const { dtFree(data); }

namespace {

struct FreeRecast {
    void operator()(rcHeightfield* field) const { rcFreeHeightField(field); }
    void operator()(rcCompactHeightfield* field) const { rcFreeCompactHeightfield(field); }
    void operator()(rcContourSet* contours) const { rcFreeContourSet(contours); }
    void operator()(rcPolyMesh* mesh) const { rcFreePolyMesh(mesh); }
    void operator()(rcPolyMeshDetail* mesh) const { rcFreePolyMeshDetail(mesh); }
};
template <class T> using Owned = std::unique_ptr<T, FreeRecast>;

void Mark(rcContext& context, const NavRegion& region, float below, rcCompactHeightfield& field) {
    std::vector<float> outline;
    for (const Vector3 point : region.outline) outline.insert(outline.end(), {point.x, point.y, point.z});
    const auto area = static_cast<unsigned char>(region.area == NavRegion::Closed ? RC_NULL_AREA : region.area + 1);
    rcMarkConvexPolyArea(&context, outline.data(), int(region.outline.size()), region.low - below, region.high, area,
                         field);
}

NavTile Pack(const NavGround& ground, int tile, const rcPolyMesh& mesh, const rcPolyMeshDetail* detail) {
    dtNavMeshCreateParams params{};
    params.verts = mesh.verts;
    params.vertCount = mesh.nverts;
    params.polys = mesh.polys;
    params.polyAreas = mesh.areas;
    params.polyFlags = mesh.flags;
    params.polyCount = mesh.npolys;
    params.nvp = mesh.nvp;
    if (detail) {
        params.detailMeshes = detail->meshes;
        params.detailVerts = detail->verts;
        params.detailVertsCount = detail->nverts;
        params.detailTris = detail->tris;
        params.detailTriCount = detail->ntris;
    }
    params.walkableHeight = ground.walker.height;
    params.walkableRadius = ground.walker.radius;
    params.walkableClimb = ground.walker.step;
    params.tileX = tile % ground.columns;
    params.tileY = tile / ground.columns;
    rcVcopy(params.bmin, mesh.bmin);
    rcVcopy(params.bmax, mesh.bmax);
    params.cs = ground.cell;
    params.ch = ground.cellHeight;
    params.buildBvTree = true;
    NavTile built;
    unsigned char* data = nullptr;
    if (!dtCreateNavMeshData(&params, &data, &built.size)) return {};
    built.data.reset(data);
    return built;
}

// Tells by its sign on which side of the line through a and b the point lies, seen from above.
float SideOf(Vector3 a, Vector3 b, Vector3 point) {
    return (b.x - a.x) * (point.z - a.z) - (b.z - a.z) * (point.x - a.x);
}

// Whether nothing but one level surface of one or two triangles reaches over the whole rectangle. Open fields are made
// of such tiles, and they need no building.
bool IsPlain(const std::vector<Vector3>& triangles, float walkerHeight, Vector3 low, Vector3 high, float& height) {
    height = -INFINITY;
    for (const Vector3 corner : triangles) height = std::max(height, corner.y);
    std::vector<std::array<Vector3, 3>> surface;
    for (size_t first = 0; first < triangles.size(); first += 3) {
        const std::array<Vector3, 3> corners{triangles[first], triangles[first + 1], triangles[first + 2]};
        const float top = std::max({corners[0].y, corners[1].y, corners[2].y});
        const float bottom = std::min({corners[0].y, corners[1].y, corners[2].y});
        const bool facesUp = SideOf(corners[0], corners[1], corners[2]) < 0;
        if (facesUp && bottom > height - 0.001f)
            surface.push_back(corners);
        else if (top > height - 0.001f || (facesUp && height - bottom > walkerHeight))
            return false;
    }
    if (surface.empty() || surface.size() > 2) return false;
    const auto covers = [&](Vector3 point) {
        return std::any_of(surface.begin(), surface.end(), [&](auto& corners) {
            return SideOf(corners[0], corners[1], point) <= 0 && SideOf(corners[1], corners[2], point) <= 0 &&
                   SideOf(corners[2], corners[0], point) <= 0;
        });
    };
    if (!covers(low) || !covers(high) || !covers({low.x, 0, high.z}) || !covers({high.x, 0, low.z})) return false;
    if (surface.size() == 1) return true;
    // Two halves of a convex shape: neither its corners nor the diagonals leave a gap.
    for (int i = 0; i < 3; ++i) {
        const Vector3 a = surface[0][i], b = surface[0][(i + 1) % 3], c = surface[0][(i + 2) % 3];
        for (int k = 0; k < 3; ++k) {
            if (!(surface[1][k] == b) || !(surface[1][(k + 1) % 3] == a)) continue;
            const Vector3 d = surface[1][(k + 2) % 3];
            return SideOf(c, d, a) * SideOf(c, d, b) <= 0;
        }
    }
    return false;
}

// A tile that is one square.
NavTile PlainTile(const NavGround& ground, int tile, Vector3 low, float height) {
    const auto side = static_cast<unsigned short>(ground.tileCells);
    // `edge` is added to the side on which the next tile lies.
    constexpr unsigned short none = RC_MESH_NULL_IDX, edge = 0x8000;
    unsigned short corners[] = {0, 0, side, side, 0, side, side, 0, 0, 0, 0, 0};
    unsigned short polygon[] = {0, 1, 2, 3, none, none, edge | 1, edge | 2, edge | 3, edge | 0, none, none};
    unsigned char area = 0;
    unsigned short flags = 1;
    rcPolyMesh mesh{};
    mesh.verts = corners;
    mesh.nverts = 4;
    mesh.polys = polygon;
    mesh.areas = &area;
    mesh.flags = &flags;
    mesh.npolys = 1;
    mesh.nvp = DT_VERTS_PER_POLYGON;
    const float size = ground.TileSize();
    const float bounds[] = {low.x, height, low.z, low.x + size, height + ground.cellHeight, low.z + size};
    rcVcopy(mesh.bmin, bounds);
    rcVcopy(mesh.bmax, bounds + 3);
    NavTile built = Pack(ground, tile, mesh, nullptr);
    mesh.verts = mesh.polys = mesh.flags = nullptr;  // the mesh must not free them
    mesh.areas = nullptr;
    return built;
}

// The ground of a tile with the margin round it that the library needs.
struct Field {
    Field(const NavGround& ground, int tile)
        : radius(int(std::ceil(ground.walker.radius / ground.cell - 0.01f))),
          border(radius + 3),
          width(ground.tileCells + 2 * border),
          margin(float(border) * ground.cell) {
        const float size = ground.TileSize();
        low = ground.corner +
              Vector3(float(tile % ground.columns) * size - margin, 0, float(tile / ground.columns) * size - margin);
        high = low + Vector3(size + 2 * margin, 0, size + 2 * margin);
    }
    bool Touches(const NavRegion& region) const {
        const Bounds bounds = region.GetBounds();
        return bounds.Min().x < high.x && bounds.Max().x > low.x && bounds.Min().z < high.z && bounds.Max().z > low.z;
    }

    int radius, border, width;  // cells
    float margin;               // metres
    Vector3 low, high;
};

NavTile BuildFromField(const NavGround& ground, const std::vector<Vector3>& corners,
                       const std::vector<NavRegion>& obstacles, int tile, const Field& field) {
    const auto& walker = ground.walker;
    const float cell = ground.cell, cellHeight = ground.cellHeight;
    const int height = int(std::ceil(walker.height / cellHeight));
    const int step = int(std::floor(walker.step / cellHeight));
    Vector3 high = field.high;
    for (const Vector3 corner : corners) high.y = std::max(high.y, corner.y);
    high.y += cellHeight;

    rcContext context(false);
    std::vector<unsigned char> areas(corners.size() / 3, 0);
    std::vector<int> indices(corners.size());
    for (size_t i = 0; i < indices.size(); ++i) indices[i] = int(i);
    rcMarkWalkableTriangles(&context, walker.slope, &corners[0].x, int(indices.size()), indices.data(),
                            int(areas.size()), areas.data());
    for (auto& area : areas) area = area ? 1 : 0;  // 1 stands for area 0, and 0 for ground that can't be walked on

    Owned<rcHeightfield> solid(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *solid, field.width, field.width, &field.low.x, &high.x, cell, cellHeight) ||
        !rcRasterizeTriangles(&context, &corners[0].x, areas.data(), int(areas.size()), *solid, step))
        return {};
    rcFilterLowHangingWalkableObstacles(&context, step, *solid);
    rcFilterLedgeSpans(&context, height, step, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);

    Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&context, height, step, *solid, *open)) return {};
    solid.reset();
    // Marked before the erosion, which keeps the walker's body at a distance from obstacles and closed ground. Ground
    // below an obstacle is closed too where the walker would bump the head.
    for (const auto& obstacle : obstacles) Mark(context, obstacle, walker.height, *open);
    for (const auto& area : ground.areas)
        if (area.area == NavRegion::Closed) Mark(context, area, 0, *open);
    rcErodeWalkableArea(&context, field.radius, *open);
    for (const auto& area : ground.areas)
        if (area.area != NavRegion::Closed) Mark(context, area, 0, *open);

    // Heights come in steps of `cellHeight`. To follow each step would take twice the time and be no nearer to the
    // ground.
    const float finest = 2 * cellHeight;
    Owned<rcContourSet> contours(rcAllocContourSet());
    Owned<rcPolyMesh> mesh(rcAllocPolyMesh());
    Owned<rcPolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!rcBuildDistanceField(&context, *open) || !rcBuildRegions(&context, *open, field.border, 16, 400) ||
        !rcBuildContours(&context, *open, 1.3f, int(12 / cell), *contours) ||
        !rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *mesh) ||
        !rcBuildPolyMeshDetail(&context, *mesh, *open, 6 * cell, finest, *detail) || mesh->npolys == 0)
        return {};
    // The library has rounded heights up, by half a step on average.
    const float rounded = cellHeight / 2;
    mesh->bmin[1] -= rounded;
    mesh->bmax[1] -= rounded;
    for (int i = 0; i < detail->nverts; ++i) detail->verts[3 * i + 1] -= rounded;
    for (int i = 0; i < mesh->npolys; ++i) {
        mesh->areas[i] -= 1;
        mesh->flags[i] = static_cast<unsigned short>(1u << mesh->areas[i]);
    }

    return Pack(ground, tile, *mesh, detail.get());
}

void AddTo(Fingerprint& print, const std::vector<NavRegion>& regions, const Field& field) {
    for (const NavRegion& region : regions) {
        if (!field.Touches(region)) continue;
        for (const Vector3 point : region.outline) print.Add(point);
        print.Add(std::array{region.low, region.high, float(region.area)});
    }
    print.Add(~0u);  // the end of the list
}

}  // namespace

NavTile BuildNavTile(const NavGround& ground, const std::vector<NavRegion>& obstacles, int tile) {
    const std::vector<Vector3> corners = ground.TrianglesIn(tile);
    if (corners.empty()) return {};
    const Field field(ground, tile);
    const auto touches = [&](const NavRegion& region) { return field.Touches(region); };
    const bool isFree = std::none_of(obstacles.begin(), obstacles.end(), touches);
    float level;
    if (isFree && std::none_of(ground.areas.begin(), ground.areas.end(), touches) &&
        IsPlain(corners, ground.walker.height, field.low, field.high, level))
        return PlainTile(ground, tile, field.low + Vector3(field.margin, 0, field.margin), level);

    Fingerprint print;
    print.Add(ground.walker);
    print.Add(std::array{ground.cell, ground.cellHeight});
    print.Add(std::array{ground.tileCells, tile % ground.columns, tile / ground.columns});
    print.Add(ground.corner);
    for (const Vector3 corner : corners) print.Add(corner);
    AddTo(print, obstacles, field);
    AddTo(print, ground.areas, field);

    NavTileStore& store = NavTileStore::Shared();
    if (auto ready = store.Find(print.Sum())) return std::move(*ready);
    NavTile built = BuildFromField(ground, corners, obstacles, tile, field);
    store.Add(print.Sum(), built, ground.isFirst && isFree);
    return built;
}

}  // namespace engine::detail
