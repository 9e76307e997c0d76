#pragma once

#include <vector>

#include "engine/math/Geometry.h"

namespace game {

class InteractableGravyObject;

// Calculations that the offline and the online gravity gun share.
namespace CarryMath {

// Returns how many times as fast as the rest of the game held bodies move in slow motion, to keep up with the view.
float Haste();
// Returns the velocity that brings a held body to its place. `way` leads there; the body arrives after about 50 /
// `gain` seconds of real time.
Vector3 CarryVelocity(Vector3 way, float gain);
// Returns the factor for the force of a throw. It depends on the kind of the object and on its mass in kilograms:
// `least` for the lightest, up to a limit for each kind.
float ThrowMultiplier(const InteractableGravyObject& object, float totalMass, float least);
// Returns the points of a beam, `spacing` apart. The beam leaves the muzzle straight and bends towards its end.
std::vector<Vector3> BeamArc(Vector3 start, Vector3 forward, Vector3 end, float spacing);

}  // namespace CarryMath

}  // namespace game
