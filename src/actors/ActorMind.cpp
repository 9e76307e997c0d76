#include "actors/ActorMind.h"

#include "actors/CombatActorBase.h"
#include "actors/behaviour/AngelActorBehaviour.h"
#include "actors/behaviour/CivilianActorBehaviour.h"
#include "actors/behaviour/DancerActorBehaviour.h"
#include "actors/behaviour/GangMemberActorBehaviour.h"
#include "actors/behaviour/LonerActorBehaviour.h"
#include "actors/behaviour/OnFireActorBehaviour.h"
#include "actors/behaviour/RestingBehaviours.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "services/AnalticsManager.h"

namespace game {

void ActorMind::Use(std::unique_ptr<CombatActor_StateMachine> machine) {
    _behaviourStateMachine = std::move(machine);
    EnterWaitingActivation();
    _selectedBehaviour = _behaviourStateMachine->GetState<DefaultActorBehaviour>();
}

IExtendedState* ActorMind::GetActiveState() {
    if (!_behaviourStateMachine) _actor.InitializeStateMachine();
    return _behaviourStateMachine->ActiveState();
}

bool ActorMind::IsWaiting() { return dynamic_cast<WaitingActivationActorBehaviour*>(GetActiveState()); }

void ActorMind::EnterWaitingActivation() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<WaitingActivationActorBehaviour>();
}

void ActorMind::EnterDefaultActorBehaviour() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<DefaultActorBehaviour>();
}

void ActorMind::EnterUnderEffectBehaviour() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<UnderEffectActorBehaviour>();
}

void ActorMind::SetCurrentBehaviour(ActorBehaviorType type) {
    if (type == _currentBehaviorType) return;
    if (type != ActorBehaviorType::Default) _actor.RemoveRails();
    _actor.fire.DisableFireEffect();
    _actor.looks.HideAngelDecor();
    _currentBehaviorType = type;
    _actor.targets.UpdateShots();
    GetActiveState();
    _selectedBehaviour = FindBehaviour(type);
    if (type == ActorBehaviorType::OnFire) _actor.fire.EnableFireEffect();
    if (type == ActorBehaviorType::Angel) _actor.looks.ShowAngelDecor();
    _actor.looks.ShowLonerFlag(type == ActorBehaviorType::Loner);
    // Only actors with the default behaviour can be ridden.
    if (type > ActorBehaviorType::Default) _actor.TryHideInCarButton();
}

// Returns null for a behaviour that this kind of actor doesn't have.
IExtendedState* ActorMind::FindBehaviour(ActorBehaviorType type) const {
    const CombatActor_StateMachine& machine = *_behaviourStateMachine;
    switch (type) {
        case ActorBehaviorType::OnFire: return machine.GetState<OnFireActorBehaviour>();
        case ActorBehaviorType::Dancer: return machine.GetState<DancerActorBehaviour>();
        case ActorBehaviorType::Civilian: return machine.GetState<CivilianActorBehaviour>();
        case ActorBehaviorType::GangMember: return machine.GetState<GangMemberActorBehaviour>();
        case ActorBehaviorType::Angel: return machine.GetState<AngelActorBehaviour>();
        case ActorBehaviorType::Loner: return machine.GetState<LonerActorBehaviour>();
        default: return machine.GetState<DefaultActorBehaviour>();
    }
}

bool ActorMind::TryEnterSelectedState() {
    if (!_selectedBehaviour) return false;
    if (_currentBehaviorType == ActorBehaviorType::GangMember) _actor.targets.SetAsAlly();
    _behaviourStateMachine->Enter(*_selectedBehaviour);
    if (!_firstTimeBehaviorActivated) {
        _firstTimeBehaviorActivated = true;
        AnalticsManager::SendEvent("mob_action_selected", "type", NameOf(_currentBehaviorType));
    }
    return true;
}

void ActorMind::ActivateSelectedBehavior() {
    if (TryEnterSelectedState()) return;
    _selectedBehaviour = _behaviourStateMachine->GetState<DefaultActorBehaviour>();
    TryEnterSelectedState();
}

// --- Status effects ---

void ActorMind::StartStatusEffects() { statusEffects.emplace(); }

void ActorMind::AddStatusEffect(StatusEffectType type) {
    if (!statusEffects || statusEffects->HasStatusEffect(type)) return;
    statusEffects->AddEffect(type);
    if (statusEffects->HasInterruptingEffect()) EnterUnderEffectBehaviour();
}

void ActorMind::RemoveStatusEffect(StatusEffectType type) {
    if (!statusEffects) return;
    statusEffects->RemoveEffect(type);
    OnRemovedStatusEffect();
}

void ActorMind::OnRemovedStatusEffect() {
    if (statusEffects->HasInterruptingEffect() || RunsSelected()) return;
    // An actor that lies goes on once it stands, when the effect of the fall is removed.
    if (const QelRagdoll* ragdoll = _actor.Ragdoll(); ragdoll && ragdoll->IsRagdolled()) return;
    const bool parasite = _actor.typeOfActor == TypeOfActor::Parasite;
    if (_actor.isActive && !IsWaiting()) {
        if (!TryEnterSelectedState() && parasite) EnterDefaultActorBehaviour();
    } else if (parasite || _actor.posses) {
        EnterDefaultActorBehaviour();
    } else if (!IsWaiting()) {
        EnterWaitingActivation();
    }
}

}  // namespace game
