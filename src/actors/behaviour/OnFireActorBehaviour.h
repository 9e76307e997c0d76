#pragma once

#include "actors/behaviour/CivilianActorBehaviour.h"

namespace game {

// The actor burns without end and runs from place to place.
class OnFireActorBehaviour : public CivilianActorBehaviour {
public:
    explicit OnFireActorBehaviour(CombatActorBase& actor);

    void Enter() override;
    void Tick() override;
    void Exit() override;

protected:
    void GoToTargetPoint() override;
    Routine GetNewRandomPoint() override;

private:
    bool _humanoid;
};

}  // namespace game
