#pragma once

#include "engine/anim/AnimatorController.h"

namespace game {

// Attached to the fight state of an animator: picks a random blow each time. While the player rides the actor, the
// fight ends after one blow.
class FightingAniamtionsController : public StateScript {
public:
    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// Attached to states that interrupt a fight: the fight is over when they end.
class FightingAnimState : public StateScript {
public:
    void OnExit(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

}  // namespace game
