#pragma once

#include <memory>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Solid.h"

namespace engine::detail {

// A part of the map seen from above, between two heights.
struct NavRegion {
    static constexpr int Closed = -1;

    std::vector<Vector3> outline;  // convex
    float low = 0, high = 0;
    int area = Closed;

    NavRegion() = default;
    // The box after its matrix has turned and moved it.
    NavRegion(const Matrix4& place, Vector3 center, Vector3 size, int area);
    Bounds GetBounds() const;
};

// What the navigation mesh is built from, sorted into square tiles.
struct NavGround {
    std::vector<Vector3> vertices;
    std::vector<int> triangles;  // three vertices each
    // The houses. They are kept as long as the map, and those that are alike share their walls.
    std::vector<Solid> solids;
    std::vector<NavRegion> areas;
    NavMesh::Walker walker;
    bool isFirst = false;  // the map as it begins, before anybody builds on it

    float cell = 0, cellHeight = 0;  // metres
    int tileCells = 0;
    Vector3 corner;  // the lowest one
    int columns = 0, rows = 0;
    struct Tile {
        std::vector<int> triangles;  // the first index of each
        std::vector<int> solids;
        int work = 0;  // triangles, about
    };
    std::vector<Tile> tiles;

    // Once all above is there.
    void SortIntoTiles();
    std::vector<Vector3> TrianglesIn(int tile) const;  // three corners each
    float TileSize() const { return cell * float(tileCells); }
    Vector3 MiddleOf(int tile) const;
    int TileAt(Vector3 point) const;  // -1 beside all of them
    // The tiles that such a thing can change.
    std::vector<int> TilesAround(const Bounds& bounds) const;
    Bounds Around(int tile) const;  // the place where they would be
};

// One tile as the path finder takes it. Memory of its kind.
struct NavTile {
    struct Free {
        void operator()(unsigned char* data) const;
    };
    std::unique_ptr<unsigned char, Free> data;  // null: nothing to walk on
    int size = 0;
};

// Works on any thread.
NavTile BuildNavTile(const NavGround& ground, const std::vector<NavRegion>& obstacles, int tile);

}  // namespace engine::detail
