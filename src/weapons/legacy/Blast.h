#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game::Ombrevo::Kestrune::Legacy {

// The common part of the kit's blasts. It pushes all bodies within the radius once, except those with the tag "Player",
// and hits targets, barrels and gas tanks. `lift` is that of Body::AddExplosionForce.
void Blast(Vector3 center, float radius, float force, float lift = 0);

// Puts an effect on the ground below a place, with its up direction along the ground's normal. Loose things don't count
// as ground. Does nothing if the ground is more than 50 m below.
void PlaceOnGround(const Ref<GameObject>& effect, Vector3 above);

}  // namespace game::Ombrevo::Kestrune::Legacy
