#pragma once

#include "core/GameObjectType.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"

namespace game {

class CombatActorBase;

// Brings somebody of the catalogue into the game for those who need fighters and have no player to place them: powers,
// arenas, hosts. Answers him once he stands, in a room on the other devices too. He waits there until he is activated.
// Null when there is no such type, when it is none that fights, or when somebody took him away meanwhile.
//
// It takes time, offline too while his template is still being loaded: who ordered him has to ask afterwards whether he
// is still wanted. `ofRoom`: he belongs to the room and stays when the player of this device leaves it.
Task<CombatActorBase*> SpawnActor(GameObjectType type, Vector3 position, Quaternion rotation, bool ofRoom = false);

}  // namespace game
