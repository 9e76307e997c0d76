#pragma once

#include "engine/Forward.h"
#include "engine/math/Geometry.h"

namespace game {

// The box round what is seen of an object in its present pose, in the coordinates of another one. It looks at every
// corner and bone: boxes round turned boxes would be larger.
Bounds SeenBounds(const GameObject& looks, const Transform& frame);

}  // namespace game
