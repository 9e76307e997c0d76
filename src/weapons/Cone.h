#pragma once

#include "engine/base/Component.h"

namespace game {

// Whether something lies within so many degrees of the way that a body faces, whatever its height.
bool IsInCone(const Transform& body, Vector3 point, float angle);

}  // namespace game
