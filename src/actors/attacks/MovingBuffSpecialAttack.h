#pragma once

#include <string>

#include "actors/attacks/SpecialAttack.h"

namespace game {

class ActorAnimator;
class ActorNavMeshAgent;

// Makes the actor rush at its target until it loses the target or strikes.
class MovingBuffSpecialAttack : public SpecialAttacks::SpecialAttack {
public:
    float _speedBuffPercent = 30;
    Ref<GameObject> _fx;
    std::string _animationName;  // a trigger of the animator

    void StartAttack(Transform* target) override;
    void FinishAttack() override;

    void Start() override;

protected:
    Ref<ActorAnimator> _actorAnimator;
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;

private:
    float _defaultSpeed = 0;  // metres a second
};

}  // namespace game
