#pragma once

#include <string>

#include "actors/kinds/WormAnimation.h"

namespace game {

class ActorAnimator;

// A worm whose rings have legs. All legs keep step with the first ones.
class LegsWormAnimation : public WormAnimation {
public:
    std::vector<Ref<Animator>> _bodyAnimators;

    void PlayAnimation(const std::string& name);  // called with each trigger of the actor's animator

    void Start() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void KeepStep(Animator& legs) const;

    std::vector<Ref<Animator>> _syncedAnimators;
    Ref<ActorAnimator> _actorAnimator;
    std::string _currentLegsAnimation;
};

}  // namespace game
