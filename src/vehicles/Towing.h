#pragma once

#include <vector>

namespace game {

class InteractableGravyObject;

// Returns all things that hang together with this one by ropes, rails and connectors.
std::vector<InteractableGravyObject*> AllTiedTo(const InteractableGravyObject& thing);

// Lets a vehicle that moves drag along the characters that are tied to it. They would hold it like posts while they
// stand.
void DragTiedCharacters(const InteractableGravyObject& vehicle);

}  // namespace game
