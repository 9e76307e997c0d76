#include "actors/FightingAniamtionsController.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/FightSoundsManager.h"
#include "core/Authority.h"
#include "engine/base/World.h"
#include "online/play/OnlineCombatActorBase.h"

namespace game {

static void ChooseBlow(Animator& animator, int blows, float pause) {
    for (int i = 0; i < blows; ++i) animator.ResetTrigger("attack" + std::to_string(i));
    animator.SetTrigger("attack" + std::to_string(Random().Range(0, std::max(blows, 1))));
    animator.SetFloat("AttackPace", 1 / std::max(pause, 0.2f));
}

void FightingAniamtionsController::OnEnter(Animator& animator, const AnimatorStateInfo&, int) {
    if (const auto* simpler = animator.GetComponentInParent<TarnwickOnline::CombatActorBase>())
        return ChooseBlow(animator, 4, simpler->timeBetweenAttack);
    auto* actor = animator.GetComponentInParent<CombatActorBase>();
    if (!actor) return;
    if (animator.GetBool("inFightLayer") && actor->ride.fightStateEntries > 0) {
        actor->ResetAllTriggers();
        animator.SetTrigger("exitFromFight");
        actor->ride.fightStateEntries = 0;
        animator.SetBool("inFightLayer", false);
        actor->ride.Punch();
        return;
    }
    ChooseBlow(animator, actor->attacksCount, actor->timeBetweenAttack);
    for (const Ref<Animator>& arms : actor->armsAnimators)
        if (arms && arms->gameObject.ActiveInHierarchy()) arms->SetTrigger("Fight");
    ++actor->ride.fightStateEntries;
    // On devices that don't control the actor the blows do no damage, so their sounds are played here.
    if (!DecidesFor(actor->gameObject) && actor->fightSoundsManager) actor->fightSoundsManager->PlayRandomSound();
}

void FightingAnimState::OnExit(Animator& animator, const AnimatorStateInfo&, int) {
    animator.SetBool("inFightLayer", false);
}

}  // namespace game
