#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

class CombatActorBase;

// Hears the moments of an actor's animation clips, which call its methods by name. Stands on the object with the
// animator.
class AnimationEventsHandler : public Component {
public:
    Event<> OnSpecialAttackTriggered;

    // --- Designer's values ---
    Ref<GameObject> swooshFx;
    Ref<AudioSource> stepsSound, attackSound;
    Ref<GameObject> _deathFx;

    void CastAttack();  // the actor's active powers strike
    void AttackSound();
    void Swoosh();
    void StepSound();
    Routine OnDeathAnimationFinished();  // after 3 s with a death effect and 1 s without, the actor is removed
    void OnSpecialAttackTrigger();

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<CombatActorBase> actor;
};

}  // namespace game
