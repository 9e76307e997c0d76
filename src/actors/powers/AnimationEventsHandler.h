#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

class CombatActorBase;

// Reacts to the events of an actor's animation clips, which call its methods by name. It is on the object with the
// animator.
class AnimationEventsHandler : public Component {
public:
    Event<> OnSpecialAttackTriggered;

    // --- Designer's values ---
    Ref<GameObject> swooshFx;
    Ref<AudioSource> stepsSound, attackSound;
    Ref<GameObject> _deathFx;

    void CastAttack();  // the actor's active powers strike now
    void AttackSound();
    void Swoosh();
    void StepSound();
    // Removes the actor after 3 seconds if there is a death effect, or 1 second if there is none.
    Routine OnDeathAnimationFinished();
    void OnSpecialAttackTrigger();

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<CombatActorBase> actor;
};

}  // namespace game
