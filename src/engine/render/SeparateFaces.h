#pragma once

#include <vector>

#include "engine/render/Model.h"

namespace engine {

// Where two solids of different looks end in one plane, a picture would show now one and now the other. The smaller
// one, a frame or a trim, comes to lie on top by a few millimetres. Only for what is seen: colliders keep their
// measures.
std::vector<Model::Solid> WithSeparateFaces(std::vector<Model::Solid> solids);

}  // namespace engine
