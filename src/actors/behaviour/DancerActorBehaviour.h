#pragma once

#include "core/StateMachine.h"

namespace game {

class CombatActorBase;

// Makes the actor dance. It always does the same dance.
class DancerActorBehaviour : public IExtendedState {
public:
    explicit DancerActorBehaviour(CombatActorBase& actor);

    void Enter() override;
    void Tick() override;
    void Exit() override;

private:
    CombatActorBase& _actor;
    int DanceHash;
};

}  // namespace game
