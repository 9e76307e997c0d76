#pragma once

#include <string>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Ground that is made from plain arrays. Its object stands at the corner with the lowest x and z. Call Changed after
// writing to the arrays: it makes the mesh, and the collider on the same object.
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
        std::vector<uint8_t> counts;  // number in each cell, row by row along x
    };

    // Height of each corner of a cell in metres, row by row along x: (cells + 1)² values.
    std::vector<float> heights;
    std::vector<Layer> layers{{"Grass", Color(0.486f, 0.702f, 0.259f)}};
    // Share of each layer at each corner; the layers of one corner are side by side.
    std::vector<float> paint;
    // Cells without ground, for the mouths of caves and tunnels; row by row along x. Empty if there are none.
    std::vector<bool> holes;
    std::vector<Detail> details;
    std::vector<Vector3> trees;  // places, relative to the object
    float detailDistance = 45;   // metres up to which details are drawn

    Terrain() { Resize(50, {100, 100}); }

    // Makes the ground flat, of the first layer only, without details. `newSize` is along x and z, in metres.
    void Resize(int newCells, Vector2 newSize);
    int Cells() const { return cells; }  // along each side
    Vector2 Size() const { return size; }
    void Changed();

    // Sets boxes in the world, such as floors, that no details grow through. Details return where a former box is
    // missing.
    void KeepClear(std::vector<Bounds> boxes);
    const std::vector<Bounds>& KeptClear() const { return clear; }

    // The following take a place in the world. Beyond the edge the ground is as at the edge.
    float HeightAt(Vector3 position) const;  // in the world, too
    Vector3 NormalAt(Vector3 position) const;
    int LayerAt(Vector3 position) const;  // index of the layer with the largest share, at the lowest corner of the cell

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void Wake() override;

private:
    // A square of cells whose details are drawn together.
    struct Piece {
        Bounds bounds;
        std::vector<MeshRef> details;  // made when a camera comes near, freed when none has been near for a while
        double lastNear = 0;           // real time in seconds when a camera was near last
    };
    struct Place {
        int x, z;      // of the cell
        float tx, tz;  // place within the cell, 0 to 1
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
