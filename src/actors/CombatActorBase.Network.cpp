// Keeps the copies of an actor alike on all devices of a room.

#include "actors/CombatActorBase.h"
#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/ModeRules.h"
#include "core/ShownName.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "online/session/KeptByRoom.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "services/AdsManager.h"
#include "world/OnSpawnFX.h"

namespace game {

// Any player may call the effects of tools. Only the device that controls the actor may call what the actor does by
// itself.
static const TakesAway removalOfActors{"DestroyMe", "StartTransformation", "Transformation"};

MethodTable CombatActorBase::Methods() {
    using Actor = CombatActorBase;
    return Component::Methods().With({
        {"Activate", &Actor::Activate, Caller::Anybody},  // every shot wakes actors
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
        {"StartTransformation", &Actor::StartTransformation, Caller::Anybody},  // called for the parasite of any player
        {"Transformation", &Actor::Transformation, Caller::Anybody},  // called for the fire or water of any player
        {"FreezeIce", &Actor::FreezeIce, Caller::Anybody},
        {"FreezeLava", &Actor::FreezeLava, Caller::Anybody},
        {"JoinAsMinion", &Actor::JoinAsMinion, Caller::OwnerOrHost},
        {"SyncFire", &Actor::SyncFire, Caller::Anybody},
        {"CheckCurrentPos", &Actor::CheckCurrentPos},
        {"LetBurn", &Actor::LetBurn},
        {"Punch", &Actor::Punch},
    });
}

void CombatActorBase::SyncFire(bool burns) {
    if (!dead) fire.SyncFire(burns);
}

void CombatActorBase::JoinAsMinion(int side) {
    if (side < 0 || side > int(TypeOfActor::Monsters)) return;
    targets.ChangeTypeOfActor(TypeOfActor(side));
    if (bloodFx) bloodFx->SetActive(true);
    if (auto* burst = GetComponentInChildren<OnSpawnFX>(true)) burst->Show();
    MarkForActivationOnStart();
    if (mind.Machine()) Activate();
}

static constexpr size_t LongestName = 100;  // bytes

void CombatActorBase::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        _netPosition = transform.Position();
        _netRotation = transform.Rotation();
    }
    // The members change only after the whole message has been read and checked.
    Vector3 position = _netPosition;
    Quaternion rotation = _netRotation;
    int kills = Kills, deaths = Deaths;
    std::string nickname = Nickname;
    auto team = Team;
    bool animated = anim && anim->Enabled(), isDead = dead;
    stream.Sync(position);
    stream.Sync(rotation);
    stream.Sync(kills);
    stream.Sync(deaths);
    stream.Sync(nickname);
    stream.Sync(team);
    const bool inTeam = team != TeamType::None;
    if (inTeam) stream.Sync(animated);
    stream.Sync(isDead);
    if (stream.IsWriting()) return;
    if (kills < 0 || deaths < 0 || nickname.size() > LongestName || team < TeamType::None || team > TeamType::All)
        throw StreamMismatch("a value is out of range");
    _netPosition = position;
    _netRotation = rotation;
    Kills = kills;
    Deaths = deaths;
    Nickname = nickname;
    if (team != Team) SetTeam(team);
    // An animator that moves a limp copy would keep it from coming to rest, and so from getting up.
    if (IsInTeam() && !(Ragdoll() && Ragdoll()->IsRagdolled())) SetAnimatorEnabled(animated);
    if (!std::exchange(_hasReceivedState, true) && isDead && !LevitationActive) ShowAsDead();
}

// Makes the materials of the teams, whose colours tint the figures.
static std::function<MaterialRef()> Dye(Color color) {
    return [color] { return std::make_shared<Material>("Team", color); };
}
static constexpr Color AlphaColor(0.4f, 0.6f, 1), DeltaColor(1, 0.45f, 0.35f);
static const ResourceMaker<Material> dyes[] = {{"Materials/AlphaTeamHead", Dye(AlphaColor)},
                                               {"Materials/AlphaTeamBody", Dye(AlphaColor)},
                                               {"Materials/DeltaTeamHead", Dye(DeltaColor)},
                                               {"Materials/DeltaTeamBody", Dye(DeltaColor)}};

void CombatActorBase::SetTeam(TeamType team) {
    if (!ModeRules::Current().FightsInTeams()) return;
    const std::string name(NameOf(team));
    looks.Uncover();
    if (auto* body = GetComponentInChildren<SkinnedMeshRenderer>()) {
        const MaterialRef head = Resources().Load<Material>("Materials/" + name + "TeamHead");
        const MaterialRef clothes = Resources().Load<Material>("Materials/" + name + "TeamBody");
        for (size_t i = 0; head && clothes && i < body->materials.size(); ++i)
            body->materials[i] = i == 0 ? head : clothes;
    }
    looks.SetupRenderersMats();  // the actor gets these colours back when it thaws
    if (freezed) SetFreezedMaterials(freezeType);
    Team = team;
    if (_nameplate) _nameplate->SetName(ShownName(Nickname, "Bot") + " (Bot)");
}

// --- Change of the controller ---

void CombatActorBase::ApplyOwnershipTransferSnapshot(Vector3 position, Quaternion rotation, Vector3 scale) {
    transform.SetPose(position, rotation);
    transform.SetLocalScale(scale);
    _netPosition = position;
    _netRotation = rotation;
    if (interactableGravyObject) {
        interactableGravyObject->ApplyOwnershipTransferSnapshotState();
        for (const auto& body : {interactableGravyObject->GORigidbody, interactableGravyObject->rb})
            if (body) body->transform.SetPose(position, rotation);
    }
    if (meshAgent && meshAgent->Enabled()) walk.PlaceAgent();
}

void CombatActorBase::RestoreBehaviourAfterOwnershipGained() {
    if (dead) return;
    if (AtLeastOneSuperPowerIsActive()) FinishSuperPowers();  // the former controller can't end them any more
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
