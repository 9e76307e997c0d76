#pragma once

#include <string>

#include "engine/anim/Animator.h"
#include "engine/base/Event.h"

namespace game {

// The way to an actor's animator. Without one every call does nothing.
class ActorAnimator : public Component {
public:
    Event<std::string> OnSetTrigger;  // by name

    Animator* GetAnimator() const { return _animator.Get(); }
    void Initialize(Animator* animator) { _animator = animator; }

    void ResetAllTriggers();
    // One trigger at a time: the others are reset.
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
