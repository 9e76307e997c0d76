#include "actors/behaviour/CombatActor_StateMachine.h"

#include <algorithm>

namespace game {

void CombatActor_StateMachine::Add(std::unique_ptr<IExtendedState> state) {
    const IExtendedState& added = *state;
    auto same =
        std::find_if(states.begin(), states.end(), [&](const auto& each) { return typeid(*each) == typeid(added); });
    if (same == states.end())
        states.push_back(std::move(state));
    else
        *same = std::move(state);
}

void CombatActor_StateMachine::Enter(IExtendedState& state) {
    if (active) active->Exit();
    active = &state;
    state.Enter();
}

void CombatActor_StateMachine::Tick() {
    if (active) active->Tick();
}

void CombatActor_StateMachine::FixedTick() {
    if (active) active->FixedTick();
}

void CombatActor_StateMachine::LateTick() {
    if (active) active->LateTick();
}

void CombatActor_StateMachine::OnTriggerStay(Collider& other) {
    if (active) active->OnTriggerStay(other);
}

void CombatActor_StateMachine::OnTriggerExit(Collider& other) {
    if (active) active->OnTriggerExit(other);
}

void CombatActor_StateMachine::Cleanup() {
    if (active) active->Cleanup();
}

void CombatActor_StateMachine::Exit() {
    if (active) active->Exit();
    active = nullptr;
}

}  // namespace game
