// How the copies of one actor stay alike in a room.

#include "actors/CombatActorBase.h"
#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "modes/ModeRules.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "services/AdsManager.h"

namespace game {

// Who may ask for what. Players may do to any actor what their tools can do to it; what an actor does by itself comes
// from the device that runs it.
MethodTable CombatActorBase::Methods() {
    using Actor = CombatActorBase;
    return Component::Methods().With({
        {"Activate", &Actor::Activate, Caller::Anybody},  // every shot wakes them
        {"Deactivate", &Actor::Deactivate, Caller::OwnerOrHost},
        {"TryToActivateAllBots", &Actor::TryToActivateAllBots, Caller::Host},
        {"PlayAnimation", &Actor::PlayAnimation, Caller::OwnerOrHost},
        {"AttackButtonSync", &Actor::AttackButtonSync, Caller::Owner},
        {"MakeMeRagdoll", &Actor::MakeMeRagdoll, Caller::OwnerOrHost},
        {"DestroyMeDelay", &Actor::DestroyMeDelay, Caller::OwnerOrHost},
        {"DestroyMe", &Actor::DestroyMe, Caller::Anybody},
        {"StartDisolve", &Actor::StartDisolve, Caller::OwnerOrHost},
        {"ForceAwakeFromDeath", &Actor::ForceAwakeFromDeath, Caller::OwnerOrHost},
        {"ToolGunDie", &Actor::ToolGunDie, Caller::Anybody},
        {"ToolGunResurrect", &Actor::ToolGunResurrect, Caller::Anybody},
        {"Immortal", &Actor::Immortal, Caller::Anybody},
        {"ChangeScale", &Actor::ChangeScale, Caller::Anybody},
        {"Virus", &Actor::Virus, Caller::Anybody},
        {"StartTransformation", &Actor::StartTransformation, Caller::Anybody},  // the parasite may be another player's
        {"FreezeIce", &Actor::FreezeIce, Caller::Anybody},
        {"FreezeLava", &Actor::FreezeLava, Caller::Anybody},
        {"JoinAsMinion", &Actor::JoinAsMinion, Caller::OwnerOrHost},
        {"CheckCurrentPos", &Actor::CheckCurrentPos},
    });
}

void CombatActorBase::JoinAsMinion(int side) {
    if (side < 0 || side > int(TypeOfActor::Monsters)) return;
    targets.ChangeTypeOfActor(TypeOfActor(side));
    if (bloodFx) bloodFx->SetActive(true);
    MarkForActivationOnStart();
    if (mind.Machine()) Activate();
}

void CombatActorBase::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        _netPosition = transform.Position();
        _netRotation = transform.Rotation();
    }
    stream.Sync(_netPosition);
    stream.Sync(_netRotation);
    stream.Sync(Kills);
    stream.Sync(Deaths);
    stream.Sync(Nickname);
    auto team = Team;
    stream.Sync(team);
    if (team != Team) SetTeam(team);
    Team = team;
    if (ModeRules::Current().FightsInTeams()) {
        bool animated = anim && anim->Enabled();
        stream.Sync(animated);
        SetAnimatorEnabled(animated);
    }
    const bool wasDead = dead;
    stream.Sync(dead);
    if (dead && !wasDead) mind.AddStatusEffect(StatusEffectType::Death);
}

void CombatActorBase::SetTeam(TeamsManager::TeamType team) {
    if (!ModeRules::Current().FightsInTeams()) return;
    const std::string name(NameOf(team));
    if (auto* body = GetComponentInChildren<SkinnedMeshRenderer>()) {
        const MaterialRef head = Resources().Load<Material>("Materials/" + name + "TeamHead");
        const MaterialRef clothes = Resources().Load<Material>("Materials/" + name + "TeamBody");
        if (head && clothes) body->materials = {head, clothes};
    }
    Team = team;
    if (!_nameplate) return;
    const NetPlayer* player = NetPlayer::Instance();
    _nameplate->SetStylePreset(player && player->Team == team ? "Presets/AlliesTeamNamePlate"
                                                              : "Presets/EnemyTeamNamePlate");
    _nameplate->SetName(Nickname + " (Bot)");
}

// --- A new owner ---

void CombatActorBase::ApplyOwnershipTransferSnapshot(Vector3 position, Quaternion rotation, Vector3 scale) {
    transform.SetPose(position, rotation);
    transform.SetLocalScale(scale);
    _netPosition = position;
    _netRotation = rotation;
    if (interactableGravyObject) {
        interactableGravyObject->ApplyOwnershipTransferSnapshotState(0.35f);
        for (const auto& body : {interactableGravyObject->GORigidbody, interactableGravyObject->rb})
            if (body) body->transform.SetPose(position, rotation);
    }
    if (meshAgent && meshAgent->Enabled()) walk.PlaceAgent();
}

void CombatActorBase::RestoreBehaviourAfterOwnershipGained() {
    if (dead) return;
    const bool behaves = mind.RunsSelected();
    if (mind.IsInterrupted()) return mind.EnterUnderEffectBehaviour();
    if (!isActive) {
        if (WasActive && currentTarget) Activate();
        return;
    }
    if (AdsManager::IsTransformOwnedByAdWatchingPlayer(currentTarget.Get())) currentTarget = {};
    if (!behaves) mind.ActivateSelectedBehavior();
    isFighting = false;
    if (meshAgent) {
        ActorNavMeshAgent->EnableAgent();
        walk.PlaceAgent();
        ActorNavMeshAgent->SetVelocity({});
        ActorNavMeshAgent->ResetPath();
        ActorNavMeshAgent->SetStopped(false);
    }
    currentTarget = GetTarget();
    if (currentTarget) return;
    ResetAllTriggers();
    SetIdle(false);
}

}  // namespace game
