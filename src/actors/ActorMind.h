#pragma once

#include <memory>
#include <optional>

#include "actors/behaviour/CombatActor_StateMachine.h"
#include "actors/behaviour/StatusEffectsHandler.h"

namespace game {

class CombatActorBase;

// Knows the behaviour of an actor and whether it runs: not before the actor is activated, and not while a status effect
// such as a rope, ice or death interrupts it.
class ActorMind {
public:
    explicit ActorMind(CombatActorBase& actor) : _actor(actor) {}
    ActorMind(const ActorMind&) = delete;

    // --- Behaviour ---
    // Sets the states that this kind of actor has. The actor waits at first, with its default behaviour selected.
    void Use(std::unique_ptr<CombatActor_StateMachine> machine);
    CombatActor_StateMachine* Machine() const { return _behaviourStateMachine.get(); }  // null before Use was called
    IExtendedState* GetActiveState();  // makes the machine if there is none yet

    ActorBehaviorType CurrentBehaviorType() const { return _currentBehaviorType; }
    void SetCurrentBehaviour(ActorBehaviorType type);  // begins when the actor is activated next
    bool IsWaiting();
    bool RunsSelected() { return GetActiveState() == _selectedBehaviour; }
    void EnterWaitingActivation();
    void EnterDefaultActorBehaviour();
    bool TryEnterSelectedState();
    void ActivateSelectedBehavior();

    // --- Status effects ---
    void StartStatusEffects();  // before this call the actor can't have status effects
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
