#pragma once

#include <vector>

#include "engine/render/Model.h"

namespace engine {

// Moves faces apart that lie in one plane but look different, as they would flicker. The face of the smaller solid,
// such as a frame or a trim, is raised by a few millimetres. Only for drawing: colliders keep their sizes.
std::vector<Model::Solid> WithSeparateFaces(std::vector<Model::Solid> solids);

}  // namespace engine
