#pragma once

#include "engine/Forward.h"
#include "engine/math/Geometry.h"

namespace game {

// Returns the box round the visible parts of an object in its current pose, in the coordinates of `frame`. It is exact,
// as it looks at every corner and bone.
Bounds SeenBounds(const GameObject& looks, const Transform& frame);

}  // namespace game
