#include "scene/EnemyTrigger.h"

#include "actors/CombatActorBase.h"
#include "engine/physics/Collider.h"
#include "player/iOSSaves.h"

namespace game {

void EnemyTrigger::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player" || !iOSSaves::IsMissionPlay()) return;
    if (CombatActorBase* actor = GetComponentInParent<CombatActorBase>()) actor->ActiveEnemyLogic();
    Destroy(gameObject);
}

}  // namespace game
