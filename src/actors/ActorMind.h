#pragma once

#include <memory>
#include <optional>

#include "actors/behaviour/CombatActor_StateMachine.h"
#include "actors/behaviour/StatusEffectsHandler.h"

namespace game {

class CombatActorBase;

// Which behaviour an actor has and whether it runs: not before the actor is activated, and not while something has hold
// of it, such as a rope, ice or death.
class ActorMind {
public:
    explicit ActorMind(CombatActorBase& actor) : _actor(actor) {}
    ActorMind(const ActorMind&) = delete;

    // --- Behaviour ---
    // Takes the states of this kind of actor into use. It begins waiting, with its default behaviour chosen.
    void Use(std::unique_ptr<CombatActor_StateMachine> machine);
    CombatActor_StateMachine* Machine() const { return _behaviourStateMachine.get(); }  // null at first
    IExtendedState* GetActiveState();                                                   // makes the machine

    ActorBehaviorType CurrentBehaviorType() const { return _currentBehaviorType; }
    void SetCurrentBehaviour(ActorBehaviorType type);  // it begins with the next activation
    bool IsWaiting();
    bool RunsSelected() { return GetActiveState() == _selectedBehaviour; }
    void EnterWaitingActivation();
    void EnterDefaultActorBehaviour();
    bool TryEnterSelectedState();
    void ActivateSelectedBehavior();

    // --- What has hold of it ---
    void StartStatusEffects();  // before this call nothing can take hold of it
    void AddStatusEffect(StatusEffectType type);
    void RemoveStatusEffect(StatusEffectType type);
    bool HasStatusEffect(StatusEffectType type) const { return statusEffects && statusEffects->HasStatusEffect(type); }
    bool IsInterrupted() const { return statusEffects && statusEffects->HasInterruptingEffect(); }
    void EnterUnderEffectBehaviour();

private:
    IExtendedState* FindBehaviour(ActorBehaviorType type) const;
    void OnRemovedStatusEffect();

    CombatActorBase& _actor;
    std::unique_ptr<CombatActor_StateMachine> _behaviourStateMachine;
    IExtendedState* _selectedBehaviour = nullptr;  // begins when the actor is activated
    ActorBehaviorType _currentBehaviorType = ActorBehaviorType::None;
    std::optional<CombatActors::StatusEffects::StatusEffectsHandler> statusEffects;
    bool _firstTimeBehaviorActivated = false;
};

}  // namespace game
