#pragma once

#include <cstdint>
#include <optional>

#include "engine/render/Mesh.h"

namespace engine {

// Returns the same shape with fewer triangles, for drawing it small: details below `size` (in the mesh's own measure)
// are lost. The result has no blend shapes. Returns nothing if `mostCorners` or more of its triangles' corners remain.
std::optional<Mesh> Simplified(const Mesh& mesh, float size, size_t mostCorners = SIZE_MAX);

// Gives a mesh those vertices of another one that its triangles use, and no more: without a graphics processor, each
// costs time when it is drawn. Both may be the same mesh.
void TakeUsed(Mesh& mesh, const Mesh& from);
// Frees the memory that the mesh's lists reserved while they grew.
void Shrink(Mesh& mesh);

}  // namespace engine
