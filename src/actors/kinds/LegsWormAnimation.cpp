#include "actors/kinds/LegsWormAnimation.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"

namespace game {

void LegsWormAnimation::Start() {
    WormAnimation::Start();
    _actorAnimator = GetComponent<ActorAnimator>();
    if (_actorAnimator) _actorAnimator->OnSetTrigger.Add(*this, &LegsWormAnimation::PlayAnimation);
    PlayAnimation("Idle");
}

void LegsWormAnimation::OnDestroy() {
    if (_actorAnimator) _actorAnimator->OnSetTrigger.Remove(*this, &LegsWormAnimation::PlayAnimation);
}

// The legs only move while the actor runs.
void LegsWormAnimation::PlayAnimation(const std::string& name) {
    const std::string legs = name == "Run" ? "Run" : "Idle";
    if (legs == _currentLegsAnimation) return;
    _currentLegsAnimation = legs;
    for (const auto& animator : _bodyAnimators) {
        animator->SetTrigger(legs);
        animator->SetFloat("Speed", legs == "Run" ? 3 : 0);
    }
}

void LegsWormAnimation::LateUpdate() {
    WormAnimation::LateUpdate();
    const auto* actor = GetComponent<CombatActorBase>();
    const bool moves = !actor || !actor->freezed;
    for (const auto& animator : _bodyAnimators) {
        if (animator->Enabled() != moves) animator->SetEnabled(moves);
        if (!animator->gameObject.ActiveInHierarchy() || std::ranges::count(_syncedAnimators, animator)) continue;
        _syncedAnimators.push_back(animator);
        if (animator != _bodyAnimators.front()) KeepStep(*animator);
    }
}

void LegsWormAnimation::KeepStep(Animator& legs) const {
    const Animator& master = *_bodyAnimators.front();
    const auto now = master.CurrentState();
    legs.Play(_currentLegsAnimation == "Run" ? "mixamo_com_run" : "mixamo_com_idle", 0, now.normalizedTime);
    legs.SetFloat("Speed", master.GetFloat("Speed"));
    legs.speed = master.speed;
}

}  // namespace game
