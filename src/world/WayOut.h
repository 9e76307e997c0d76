#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class InteractableGravyObject;

// For what was set down in something, or had something set down on it: puts it beside that or on top, the shortest way
// and never through a wall. The physics would press it into the ground, or throw it over the houses.
void LetOut(InteractableGravyObject& thing);
// The things whose place an object takes.
std::vector<InteractableGravyObject*> FindThingsIn(const GameObject& object);
// Whether it would lie in something that stops it, if it were moved by `way`.
bool LiesInSomething(const InteractableGravyObject& thing, Vector3 way);

}  // namespace game
