#pragma once

#include <string>

#include "engine/anim/Animator.h"
#include "engine/base/Event.h"

namespace game {

// Gives access to an actor's animator. Without an animator every call does nothing.
class ActorAnimator : public Component {
public:
    Event<std::string> OnSetTrigger;  // raised with the name of the trigger

    Animator* GetAnimator() const { return _animator.Get(); }
    void Initialize(Animator* animator) { _animator = animator; }

    void ResetAllTriggers();
    // Resets all other triggers first, so that only one is set at a time.
    void SetTrigger(const std::string& name);
    void SetTrigger(int hash);  // raises no event
    bool HasParameter(AnimatorName name) const;
    void SetBool(AnimatorName name, bool value);
    void SetFloat(AnimatorName name, float value);
    void SetFloat(AnimatorName name, float value, float dampTime, float deltaTime);
    void SetLayerWeight(int layer, float weight);
    void SetAnimatorSpeed(float speed);
    void SetAnimatorEnabled(bool value);

private:
    Ref<Animator> _animator;
};

}  // namespace game
