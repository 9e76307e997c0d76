#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class InteractableGravyObject;

// Moves a thing out of others, when it was set down in something or something was set down on it: beside that or on
// top, the shortest way and never through a wall. Physics would press it into the ground, or throw it over the houses.
// Returns false if there is no place for it, but true for heavy things, such as cars: they then stay where they are.
bool LetOut(InteractableGravyObject& thing);
// Returns the things that overlap with an object, or are less than `margin` metres from it.
std::vector<InteractableGravyObject*> FindThingsIn(const GameObject& object, float margin = 0);
// Whether the thing would overlap with something solid if it were moved by `way`.
bool LiesInSomething(const InteractableGravyObject& thing, Vector3 way);

}  // namespace game
