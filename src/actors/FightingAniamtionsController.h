#pragma once

#include "engine/anim/AnimatorController.h"

namespace game {

// On the fight state of an animator: picks one of the actor's blows each time. While the player rides the actor, the
// second blow in a row ends the fight.
class FightingAniamtionsController : public StateScript {
public:
    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// On states that cut a fight short: it is over when they end.
class FightingAnimState : public StateScript {
public:
    void OnExit(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

}  // namespace game
