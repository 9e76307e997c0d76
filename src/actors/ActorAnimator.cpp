/*
 * Passes an actor's animation calls on to its Animator, with a null check in each so that callers
 * need none. Setting a trigger clears the others first, and doing so by name also tells the
 * listeners.
 */
#include "actors/ActorAnimator.h"

namespace game {

void ActorAnimator::ResetAllTriggers() {
    if (_animator) _animator->ResetAllTriggers();
}

void ActorAnimator::SetTrigger(const std::string& name) {
    // The overload for hashes checks this too, but without the check here the event would be
    // raised although no trigger was set.
    if (!_animator) return;
    SetTrigger(AnimatorName::Hash(name));
    // Raised last, so that listeners find the trigger already set.
    OnSetTrigger(name);
}

void ActorAnimator::SetTrigger(int hash) {
    if (!_animator) return;
    _animator->ResetAllTriggers();
    _animator->SetTrigger(hash);
}

bool ActorAnimator::HasParameter(AnimatorName name) const { return _animator && _animator->HasParameter(name); }

void ActorAnimator::SetBool(AnimatorName name, bool value) {
    if (_animator) _animator->SetBool(name, value);
}

void ActorAnimator::SetFloat(AnimatorName name, float value) {
    if (_animator) _animator->SetFloat(name, value);
}

void ActorAnimator::SetFloat(AnimatorName name, float value, float dampTime, float deltaTime) {
    if (_animator) _animator->SetFloat(name, value, dampTime, deltaTime);
}

void ActorAnimator::SetLayerWeight(int layer, float weight) {
    if (_animator) _animator->SetLayerWeight(layer, weight);
}

void ActorAnimator::SetAnimatorSpeed(float speed) {
    if (_animator) _animator->speed = speed;
}

void ActorAnimator::SetAnimatorEnabled(bool value) {
    if (_animator) _animator->SetEnabled(value);
}

}  // namespace game
