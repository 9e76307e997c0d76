#pragma once

#include "engine/render/Mesh.h"

namespace engine {

// The same shape with fewer triangles, for drawing it small: details below `size` (in the mesh's measure) are lost.
// Has no blend shapes.
Mesh Simplified(const Mesh& mesh, float size);

}  // namespace engine
