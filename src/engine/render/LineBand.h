#pragma once

#include <span>

#include "engine/render/DrawList.h"

namespace engine {

struct BandPoint {
    Vector3 position;
    float width = 0.1f;
    Color color;
    // The direction that the band faces here; zero: the viewer.
    Vector3 facing;
};

// Adds a band through the points, seen from both sides.
void AddBand(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points, const Pose& viewer);

// Adds a tube through the points, as wide as the band would be and open at its ends.
void AddTube(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points);

// Adds a flat piece. The corners go round the edge, starting at the lower left of the part of the texture.
void AddQuad(std::vector<DrawVertex>& triangles, const Vector3 (&corners)[4], Rect part, Color color, Vector3 normal);

// What lines, sprites and marks are drawn with when nobody says otherwise: their own colours, blended and without
// light.
MaterialRef PlainMaterial();

}  // namespace engine
