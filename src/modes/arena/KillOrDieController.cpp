#include "modes/arena/KillOrDieController.h"

#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/CustomGameplayTools.h"

namespace game {

MethodTable KillOrDieController::Methods() {
    return Match::Methods().With({{"SetLastHp", &KillOrDieController::SetLastHp, Caller::OwnerOrHost}});
}

void KillOrDieController::SetLastHp(float value) {
    if (std::isfinite(value)) CurrentBossHp = value;
}

void KillOrDieController::OnActorAppeared(CombatActorBase& actor) {
    currentActor = actor;
    companions.emplace_back(ViewOf(actor.gameObject));
}

void KillOrDieController::Decide() {
    CombatActorBase* boss = currentActor.Get();
    if (!boss || boss->dead || !boss->health) return;
    // Asked again every frame until he can: the room keeps one such call, not all.
    if (!boss->isActive)
        CustomGameplayTools::InvokeActionForAllGameTypes("Activate", boss, {}, Target::All.LatestOnly());
    if (boss->health->currentHp != CurrentBossHp)
        View().Call("SetLastHp", Target::All.LatestOnly(), boss->health->currentHp);
}

void KillOrDieController::OnActorDied(CombatActorBase& actor) {
    if (currentActor != &actor || !DecidesHere()) return;
    CustomGameplayTools::InvokeActionForAllGameTypes("DestroyMeDelay", &actor, {3.0f}, Target::All.LatestOnly());
    Restart(true);
}

}  // namespace game
