#pragma once

#include "core/StateMachine.h"

namespace game {

// Runs the behaviour of an actor, and inside some behaviours its way of moving. Asking for a class also finds its
// subclasses, so that each kind of actor has its own default behaviour. Exit leaves it without an active state.
class CombatActor_StateMachine : public StateMachine<IExtendedState, StateLookup::OrDerived> {
public:
    // A second state of the same class takes the place of the first.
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
