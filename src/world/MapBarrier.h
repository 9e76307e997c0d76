#pragma once

#include "engine/base/Component.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

// Marks the doors and loose things of a map. They have no tag, so that eraser and remover spare them.
class MapBarrier : public Component {};

// Whether the object is furniture, a building part or another prop, from the catalogue or from the map.
bool IsProp(const GameObject& object);

// Returns the first wall between two points, and false if there is none. Walls are the map itself, its doors and loose
// things, magic shields, and everything that players have built and furnished. The search goes on behind people,
// vehicles and loot.
RaycastHit FindWall(Vector3 start, Vector3 end);

}  // namespace game
