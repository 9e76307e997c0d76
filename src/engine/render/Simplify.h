#pragma once

#include <cstdint>
#include <optional>

#include "engine/render/Mesh.h"

namespace engine {

// Returns the same shape with fewer triangles, for drawing it small: details below `size` (in the mesh's own measure)
// are lost. The result has no blend shapes. Returns nothing if `mostCorners` or more of its triangles' corners remain.
std::optional<Mesh> Simplified(const Mesh& mesh, float size, size_t mostCorners = SIZE_MAX);

// Removes vertices that no triangle uses: without a graphics processor, each costs time when it is drawn.
void DropUnused(Mesh& mesh);
// Frees the memory that the mesh's lists reserved while they grew.
void Shrink(Mesh& mesh);

}  // namespace engine
