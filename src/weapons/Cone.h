#pragma once

#include <vector>

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {

// The actors among these colliders that lie within so many degrees of the way that a body faces, whatever their height.
// Each is named once.
std::vector<Hittable*> ActorsInCone(const Transform& body, const std::vector<Collider*>& reached, float angle);

}  // namespace game
