/*
 * When a collider tagged Player enters during a mission, starts the enemy logic of the combat
 * actor above it, then destroys its own object.
 */
#include "core/scene/EnemyTrigger.h"

#include "actors/CombatActorBase.h"
#include "engine/physics/Collider.h"
#include "player/iOSManager.h"

namespace game {

void EnemyTrigger::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player" || iOSSaves::LastGameType() != Map::GameType::Missions) return;
    if (CombatActorBase* actor = GetComponentInParent<CombatActorBase>()) actor->ActiveEnemyLogic();
    Destroy(gameObject);
}

}  // namespace game
