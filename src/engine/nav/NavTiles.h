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
    static constexpr int Avoided = 15;  // an area of its own, on which a way counts as many times as long

    std::vector<Vector3> outline;  // convex
    float low = 0, high = 0;
    int area = Closed;

    NavRegion() = default;
    // The box after its matrix has turned and moved it.
    NavRegion(const Matrix4& place, Vector3 center, Vector3 size, int area);
    Bounds GetBounds() const;
};

// The ground from which the navigation mesh is built, sorted into square tiles.
struct NavGround {
    std::vector<Vector3> vertices;
    std::vector<int> triangles;  // three vertices each
    // The houses. They are kept for as long as the map, and houses that are alike share their walls.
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
        int work = 0;  // number of triangles, roughly
    };
    std::vector<Tile> tiles;

    // Must be called once all of the above is set.
    void SortIntoTiles();
    std::vector<Vector3> TrianglesIn(int tile) const;  // three corners each
    float TileSize() const { return cell * float(tileCells); }
    Vector3 MiddleOf(int tile) const;
    int TileAt(Vector3 point) const;  // -1 outside of all tiles
    // The tiles that something within these bounds can change.
    std::vector<int> TilesAround(const Bounds& bounds) const;
    Bounds Around(int tile) const;  // the space in which things can change this tile
};

// One built tile, in the form that the path finder takes, and in memory that it can free.
struct NavTile {
    struct Free {
        void operator()(unsigned char* data) const;
    };
    std::unique_ptr<unsigned char, Free> data;  // null: nothing to walk on
    int size = 0;
};

// Builds one tile. May be called on any thread.
NavTile BuildNavTile(const NavGround& ground, const std::vector<NavRegion>& obstacles, int tile);

}  // namespace engine::detail
