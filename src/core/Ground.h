#pragma once

#include <optional>

#include "core/Layers.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RaycastHit.h"

namespace game {

// Layers of all that one can stand on: the map, and what players have built, placed and parked.
inline constexpr uint32_t GroundLayers = Layer::Mask(Layer::Default, Layer::GravyGunObject);

// Returns the first such thing that a ray meets, except `own` and its parts. A ray upwards finds the ceiling.
RaycastHit FindGround(const Ray& ray, float reach, const Transform* own = nullptr);

// Returns where a player or an actor can stand within `reach` metres of a place; empty if nowhere. The navigation mesh
// knows only the still ground of the map: from trains and from floors that players have built, it leads to what is
// below them. `own` is whatever is there already, such as the vehicle that the player gets out of, and isn't a floor.
std::optional<Vector3> FindFooting(Vector3 place, float reach, const Transform* own = nullptr);

}  // namespace game
