#pragma once

#include <string>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Ground from plain arrays. Its object stands at the corner with the lowest x and z. Call Changed after writing.
class Terrain : public Renderer {
public:
    struct Layer {
        std::string name;
        Color color;
    };
    // Small things that cover the ground, a mesh for each.
    struct Detail {
        std::string name;
        MeshRef mesh;
        std::vector<uint8_t> counts;  // how many stand in each cell
    };

    float width = 100, depth = 100;  // metres along x and z
    int cells = 50;                  // along each side
    // In metres, for each corner of a cell: (cells + 1)² of them, x before z.
    std::vector<float> heights;
    // What the ground is made of. For each corner and layer a weight, the layers of one corner side by side.
    std::vector<Layer> layers;
    std::vector<float> paint;
    std::vector<Detail> details;
    std::vector<Vector3> trees;  // where they stand, from the object

    // The arrays have the right length afterwards, flat and of the first layer where they are new.
    void Resize(int newCells, float newWidth, float newDepth);
    // Makes mesh and collider from the arrays.
    void Changed();

    // At a place in the world; outside it counts as the nearest edge.
    float HeightAt(Vector3 position) const;
    Vector3 NormalAt(Vector3 position) const;
    int LayerAt(Vector3 position) const;  // the one with the largest weight

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void Wake() override;

private:
    struct Piece {
        MeshRef ground, details;
        Bounds bounds;
    };
    std::vector<Piece> pieces;
};

}  // namespace engine
