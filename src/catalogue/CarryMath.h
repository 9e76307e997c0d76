#pragma once

#include <vector>

#include "engine/math/Geometry.h"

namespace game {

class InteractableGravyObject;

// What the gravity guns, offline and online, do alike.
namespace CarryMath {

// The speed that brings a held body to its place. The body is there after about 50 / `gain` seconds of real time.
Vector3 CarryVelocity(Vector3 way, float gain);
// How hard a thrown object flies off, by what it is and weighs (in kilograms): from `least`, for the lightest, up to
// what its kind allows.
float ThrowMultiplier(const InteractableGravyObject& object, float totalMass, float least);
// The points, `spacing` apart, of a beam that leaves a muzzle straight and bends to its end.
std::vector<Vector3> BeamArc(Vector3 start, Vector3 forward, Vector3 end, float spacing);

}  // namespace CarryMath

}  // namespace game
