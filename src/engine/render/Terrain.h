#pragma once

#include <string>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Ground from plain arrays. Its object stands at the corner with the lowest x and z. Call Changed after writing to the
// arrays: it makes the mesh, and the collider on the same object.
class Terrain : public Renderer {
public:
    struct Layer {
        std::string name;
        Color color;
    };
    // Small things that cover the ground: tufts, stones, flowers.
    struct Detail {
        std::string name;
        MeshRef mesh;                 // with coloured vertices, in metres
        std::vector<uint8_t> counts;  // how many stand in each cell, x before z
    };

    // In metres, for each corner of a cell, x before z: (cells + 1)² of them.
    std::vector<float> heights;
    std::vector<Layer> layers{{"Grass", Color(0.486f, 0.702f, 0.259f)}};
    // How much there is of each layer, for each corner: the layers of one corner side by side.
    std::vector<float> paint;
    // Cells without ground, x before z: the mouths of caves and tunnels. Empty where there are none.
    std::vector<bool> holes;
    std::vector<Detail> details;
    std::vector<Vector3> trees;  // where they stand, from the object
    float detailDistance = 45;   // metres up to which details are drawn

    Terrain() { Resize(50, {100, 100}); }

    // Flat ground of the first layer without details. The size is along x and z.
    void Resize(int newCells, Vector2 newSize);
    int Cells() const { return cells; }  // along each side
    Vector2 Size() const { return size; }
    void Changed();

    // No details grow up through these boxes in the world. Where one no longer stands they are seen again.
    void KeepClear(std::vector<Bounds> boxes);
    const std::vector<Bounds>& KeptClear() const { return clear; }

    // At a place in the world; beyond the edge as at the edge.
    float HeightAt(Vector3 position) const;  // also in the world
    Vector3 NormalAt(Vector3 position) const;
    int LayerAt(Vector3 position) const;  // the one that there is most of, at the lowest corner of the cell

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void Wake() override;

private:
    // A square of cells whose details are drawn together.
    struct Piece {
        Bounds bounds;
        std::vector<MeshRef> details;  // made when they are seen, and gone when nobody has been near for a while
        double lastNear = 0;           // when a camera was, real seconds
    };
    struct Place {
        int x, z;      // of the cell
        float tx, tz;  // in it, 0 to 1
    };
    Place PlaceOf(Vector3 position) const;
    Vector3 Corner(int x, int z) const;
    bool IsHole(int x, int z) const { return !holes.empty() && holes[size_t(z) * cells + x]; }
    Vector3 CornerNormal(int x, int z) const;
    Color CornerColor(int x, int z) const;
    float HeightIn(const Place& place) const;
    MeshRef PartOfGround(int fromX, int fromZ) const;
    MeshRef MakeDetails(const Detail& detail, int pieceX, int pieceZ) const;

    int cells = 0;
    Vector2 size;
    MeshRef ground;
    std::vector<MeshRef> shownGround;
    Bounds bounds;
    std::vector<Piece> pieces;
    std::vector<Bounds> clear;
};

}  // namespace engine
