#pragma once

#include "core/StateMachine.h"

namespace game {

// Runs the behaviour of an actor, and inside some behaviours its way of moving. Looking up a state by class also finds
// subclasses, so that each kind of actor can have its own default behaviour. After Exit no state is active.
class CombatActor_StateMachine : public StateMachine<IExtendedState, StateLookup::OrDerived> {
public:
    // Replaces a state of the same class.
    void Add(std::unique_ptr<IExtendedState> state);

    using StateMachine::Enter;
    void Enter(IExtendedState& state);

    void Tick();
    void FixedTick();
    void LateTick();
    void OnTriggerStay(Collider& other);
    void OnTriggerExit(Collider& other);
    void Cleanup();
    void Exit();
};

}  // namespace game
