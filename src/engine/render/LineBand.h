#pragma once

#include <span>

#include "engine/render/DrawList.h"

namespace engine {

struct BandPoint {
    Vector3 position;
    float width = 0.1f;
    Color color;
    // Direction that the band faces at this point; zero: towards the camera.
    Vector3 facing;
};

// Adds a flat band along the points. It can be seen from both sides.
void AddBand(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points, const Pose& viewer);

// Draws a flat mark as if it lay this many metres in front of its surface, so that thin boards or plaster on the
// surface don't hide it. The mark keeps its place in the picture. From behind it is drawn where it is.
void Lift(std::vector<DrawVertex>& mark, const Pose& viewer, float metres);

// Adds a tube through the points, as wide as the band would be and open at its ends.
void AddTube(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points);

// Adds a flat rectangle. `corners` go round its edge, beginning at the lower left of `part`, which is the part of the
// texture to show.
void AddQuad(std::vector<DrawVertex>& triangles, const Vector3 (&corners)[4], Rect part, Color color, Vector3 normal);

// The material of lines, sprites and marks that have no other one: it shows their own colours, blended and unlit.
MaterialRef PlainMaterial();

}  // namespace engine
