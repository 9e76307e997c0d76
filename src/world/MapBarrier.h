#pragma once

#include "engine/base/Component.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

// Marks the doors and loose things of a map. They have no tag, so that eraser and remover spare them.
class MapBarrier : public Component {};

// Whether a movable thing stops bots, monsters and lightning as a wall does. Things that players have built and
// furnished do, and so do the map's doors and loose things. Vehicles, figures and loot don't.
bool BarsWay(const Collider& thing);

// Returns the first wall on the line. The search goes on behind people, vehicles and other things that are no walls.
RaycastHit FindWall(Vector3 start, Vector3 end, uint32_t layers, Triggers triggers = Triggers::Ignore);

}  // namespace game
