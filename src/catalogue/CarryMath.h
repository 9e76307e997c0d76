#pragma once

#include <vector>

#include "engine/math/Geometry.h"

namespace game {

class InteractableGravyObject;

// What the gravity guns, offline and online, do alike.
namespace CarryMath {

// The speed that brings a held body to its place: `gain` is how much of the way it covers in a second, roughly.
Vector3 CarryVelocity(Vector3 way, float gain);
// How hard a thrown object flies off, by what it is and weighs.
float ThrowMultiplier(const InteractableGravyObject& object, float totalMass, float least);
// The points of a beam that leaves a muzzle straight and bends to its end.
std::vector<Vector3> BeamArc(Vector3 start, Vector3 forward, Vector3 end, float spacing);

}  // namespace CarryMath

}  // namespace game
