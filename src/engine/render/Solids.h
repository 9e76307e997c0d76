#pragma once

#include <span>

#include "engine/render/Mesh.h"

namespace engine {

// Meshes of simple solids with rounded edges and smooth normals, of which all models are built.
//
// They are centred on the origin, upright along y. Sizes are full widths, heights and depths in metres. `edge` is the
// radius of the edges; by default it follows the size. Larger solids get more triangles.
namespace Solids {

inline constexpr float EdgeBySize = -1;

// `top` is the size of the upper face as a part of the lower one: below 1 the sides lean inwards.
Mesh Box(Vector3 size, float edge = EdgeBySize, Vector2 top = Vector2::One);
// A box with rectangular openings from front to back: a wall with its windows, a frame, a grate. The openings are
// counted from its middle, and may touch each other and the rim.
Mesh Frame(Vector3 size, std::span<const Rect> openings, float edge = EdgeBySize);
// Covers what is left round the openings with few rectangles.
std::vector<Rect> Around(Vector2 size, std::span<const Rect> openings);
// A roof whose ridge runs along x. `ridge` is the place of the ridge along the depth: -0.5 (at the front: a ramp that
// falls forwards), 0 (in the middle) or 0.5 (a ramp that rises forwards).
Mesh Wedge(Vector3 size, float edge = EdgeBySize, float ridge = 0.5f);
Mesh Ball(Vector3 size);
Mesh Cylinder(Vector3 size, float edge = EdgeBySize);
// A cone that narrows towards its upper end, which has the part `top` of its width.
Mesh Cone(Vector3 size, float edge = EdgeBySize, float top = 0);
// A cylinder with half balls as ends. `height` includes them.
Mesh Capsule(float width, float height);
// A ring that lies flat. `width` is measured outside.
Mesh Torus(float width, float thickness);
// A profile turned round the y axis, from bottom to top: x is the distance from the axis, y the height. Corners of the
// profile are rounded, and it closes itself towards the axis.
Mesh Lathe(std::span<const Vector2> profile, float edge = EdgeBySize);
// A round arm that bends smoothly through all points, with round ends: tails, horns, cables. `thickness` holds one or
// more values, spread evenly from one end to the other.
Mesh Tube(std::span<const Vector3> points, std::span<const float> thickness);

}  // namespace Solids

}  // namespace engine
