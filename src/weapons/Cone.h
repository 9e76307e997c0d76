#pragma once

#include <vector>

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {

// Returns the actors that own these colliders and lie in front of the body, at most `angle` degrees to either side.
// Their height doesn't matter. Each actor is in the list once.
std::vector<Hittable*> ActorsInCone(const Transform& body, const std::vector<Collider*>& reached, float angle);

}  // namespace game
