#pragma once

#include "engine/render/Mesh.h"

namespace engine {

// The same shape with fewer triangles, for drawing it small: details below `size` (in the mesh's measure) are lost.
// Has no blend shapes.
Mesh Simplified(const Mesh& mesh, float size);

// Takes out the vertices of which no triangle is left: each costs time when it is drawn without a graphics processor.
void DropUnused(Mesh& mesh);
// Gives back the room that its lists took while they grew.
void Shrink(Mesh& mesh);

}  // namespace engine
