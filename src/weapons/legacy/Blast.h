#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game::Ombrevo::Kestrune::Legacy {

// What every blast of the kit does: pushes the bodies within its radius, each once, and hits targets, barrels and gas
// tanks. `lift` is that of Body::AddExplosionForce. What has the tag "Player" is not pushed.
void Blast(Vector3 center, float radius, float force, float lift = 0);

// Puts an effect on the ground below a place, its up direction along the ground's normal. Nothing where the ground is
// more than 50 m away.
void PlaceOnGround(const Ref<GameObject>& effect, Vector3 above);

}  // namespace game::Ombrevo::Kestrune::Legacy
