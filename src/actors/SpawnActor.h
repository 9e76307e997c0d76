#pragma once

#include "core/GameObjectType.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"

namespace game {

class CombatActorBase;

// Spawns an actor of the catalogue for code that needs fighters without a player who places them: powers, arenas,
// hosts. Returns the actor once it exists, in a room on the other devices too. The actor waits until it is activated.
// Returns null if there is no such type, if the type is no combat actor, or if the actor was removed meanwhile.
//
// This takes time, even offline while the template is still being loaded: the caller has to check afterwards whether
// the actor is still wanted. `ofRoom`: the actor belongs to the room, and stays when the player of this device leaves.
Task<CombatActorBase*> SpawnActor(GameObjectType type, Vector3 position, Quaternion rotation, bool ofRoom = false);

}  // namespace game
