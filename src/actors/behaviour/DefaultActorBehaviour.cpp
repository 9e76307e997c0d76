#include "actors/behaviour/DefaultActorBehaviour.h"

#include <algorithm>
#include <cmath>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/Stalker.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/PlayerBody.h"
#include "player/UserInputManager.h"
#include "scene/Map.h"
#include "services/AdsManager.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

using SpecialAttacks::SpecialAttack;
using SpecialAttacks::SpecialAttackType;

static bool IsAnimated(const CombatActorBase& actor) {
    const QelRagdoll* ragdoll = actor.Ragdoll();
    return !ragdoll || ragdoll->State() == RagdollState::Animated;
}

// Whether a blow reaches the target from here, and no wall is in the way.
static bool MayBeginFight(CombatActorBase& actor) {
    if (actor.stalker || actor.isFighting || !actor.currentTarget || actor.roped) return false;
    if (actor.typeOfActor == TypeOfActor::Parasite) return false;  // a parasite has to touch its victim
    const auto* body = actor.interactableGravyObject.Get();
    if (!IsAnimated(actor) || (body && (body->holded || body->LyingDown))) return false;
    return actor.CanReachCurrentTarget() && !actor.WallCheck();
}

static bool IsMissionComplete() {
    const auto map = Map::Instance();
    return map && map->IsMissionComplete();
}

void DefaultActorBehaviour::Enter() { _actor.ResetAttackDistance(); }

void DefaultActorBehaviour::Exit() {
    if (!_actor.dead) SpecialAttacks::FinishPlaying(_actor);  // the attacks of dying actors have just begun
    if (_actor.stalker) _actor.stalker->DeactivateLaser();
    if (_actor.interactableGravyObject) _actor.interactableGravyObject->block = false;  // the fight is over
}

// --- Every frame ---

void DefaultActorBehaviour::Tick() {
    if (_actor.ControlledByTornado()) {
        if (_actor.stalker) _actor.stalker->DeactivateLaser();
        return;
    }
    _actor.ride.Tick();
    if (_actor.currentTarget)
        _distanceToTarget = Vector3::Distance(_actor.transform.Position(), _actor.currentTarget->Position());
    if (!RunsHere() || DropsAbsentTarget()) return;
    if (_actor.mapInstance && IsMissionComplete()) _actor.currentTarget = {};
    if (_actor.sound) _actor.sound->SetEnabled(!_actor.freezed && !_actor.dead);
    if (_actor.stalker) {
        _actor.stalker->SetAimWeight(_actor.isFighting ? 1 : 0);
        if (!_actor.isFighting) _actor.stalker->DeactivateLaser();
    }

    if (!_actor.dead && !_actor.freezed) {
        if (_actor.AtLeastOneSuperPowerIsActive()) {
            // The pose of a power may end while the actor is still walking: then it has to run again.
            if (_actor.walk.Velocity().Length() > 0.5f && _actor.IsInState({"mixamo_com_idle"}))
                _actor.walk.CheckAnimators(_actor.transform.Position());
            return;
        }
        if (!_actor.posses && !Live()) return;
    }
    FallWhenDead();
    UpdateEnterTrigger();
    if (_actor.posses) _actor.ride.CarryPlayer();
}

// In a room only the device that controls the actor runs its behaviour.
bool DefaultActorBehaviour::RunsHere() {
    if (!_actor.inRoom) return true;
    if (_actor.IsMine() && !AdsManager::isPaused) return true;
    if (_actor.IsInTeam() && _actor.interactableGravyObject && _actor.Ragdoll() && !_actor.Ragdoll()->IsRagdolled())
        _actor.SetAnimatorEnabled(true);
    return false;
}

// Drops a target that watches an ad, and chooses another one. Returns true if there is none.
bool DefaultActorBehaviour::DropsAbsentTarget() {
    if (!_actor.inRoom || !AdsManager::IsTransformOwnedByAdWatchingPlayer(_actor.currentTarget.Get())) return false;
    _actor.currentTarget = _actor.GetTarget();
    _actor.StopFighting();
    _actor.ActorNavMeshAgent->SetStopped(false);
    if (_actor.currentTarget) return false;
    _actor.ResetAllTriggers();
    _actor.SetIdle(false);
    return true;
}

// Does what an actor does that isn't ridden. Returns false if it must do nothing more in this frame.
bool DefaultActorBehaviour::Live() {
    if (_actor.isFighting && (!_actor.currentTarget || (_actor.mapInstance && IsMissionComplete()))) {
        _actor.isFighting = false;
        _actor.ResetAllTriggers();
    }
    const bool attacks = TickSpecialAttacks();
    if (!attacks && _actor.isActive && _actor.currentTarget)
        if (auto* power = _actor.GetSuperPowerByType(SuperPowerAttackType::Range)) {
            UseSuperpower(*power);
            return false;
        }
    if (_actor.interactableGravyObject) _actor.interactableGravyObject->block = _actor.isFighting;
    if (!_actor.isActive) {
        if (_actor.stalker) _actor.stalker->DeactivateLaser();
    } else if (_actor.isFighting) {
        return FightOn();
    } else if (!attacks) {
        _actor.MoveToTarget();
        if (MayBeginFight(_actor) && MayStrikeFromHere()) BeginFight();
        _actor.animFighting = false;
    }
    return true;
}

// Returns whether a special attack keeps the actor from walking.
bool DefaultActorBehaviour::TickSpecialAttacks() {
    if (_actor.CurrentBehaviorType() == ActorBehaviorType::Angel || _actor.roped) return false;
    Transform* target = _actor.currentTarget.Get();
    bool playing = false;
    const auto attacks = _actor.SpecialAttacks;
    for (const auto& attack : attacks) {
        if (!attack) continue;
        const SpecialAttackType type = attack->SpecialAttackType;
        const bool fromAfar = type == SpecialAttackType::Range || type == SpecialAttackType::Moving;
        if (!target) {
            if (attack->IsPlaying && fromAfar) attack->FinishAttack();
            continue;
        }
        if (type == SpecialAttackType::AnyRange || (fromAfar && !_actor.isFighting)) attack->Tick(target);
        playing |= attack->IsPlaying && type != SpecialAttackType::None && type != SpecialAttackType::Moving;
    }
    return playing;
}

// Returns whether a special attack replaces the blow.
bool DefaultActorBehaviour::TickMeleeAttacks() {
    if (_actor.CurrentBehaviorType() == ActorBehaviorType::Angel) return false;
    bool playing = false;
    const auto attacks = _actor.SpecialAttacks;
    for (const auto& attack : attacks) {
        if (!attack) continue;
        const SpecialAttackType type = attack->SpecialAttackType;
        if (type == SpecialAttackType::Melee) attack->Tick(_actor.currentTarget.Get());
        if (!attack->IsPlaying) continue;
        if (type == SpecialAttackType::Range && attack->CanBeInterrupted)
            attack->FinishAttack();
        else
            playing |= type == SpecialAttackType::Melee || type == SpecialAttackType::Range ||
                       type == SpecialAttackType::AnyRange;
    }
    if (playing) return true;
    for (const auto& attack : attacks)
        if (attack && attack->IsPlaying && attack->SpecialAttackType == SpecialAttackType::Moving)
            attack->FinishAttack();
    return false;
}

// Continues the fight. Returns false if the actor must do nothing more in this frame.
bool DefaultActorBehaviour::FightOn() {
    _actor.attackTimer -= Time().Delta();
    if (_actor.attackTimer <= 0 && (!_actor.CanReachCurrentTarget() || (!_actor.stalker && _actor.WallCheck()))) {
        _actor.StopFighting();
        return false;
    }
    if (auto* power = _actor.GetSuperPowerByType(SuperPowerAttackType::Melee)) {
        UseSuperpower(*power);
        return false;
    }
    if (!_actor.stalker)
        StrikeWhenDue();
    else if (_actor.currentTarget)
        LaserAttack();
    if (_actor.currentTarget) TurnToTarget();
    return true;
}

// The next target may stand behind the actor's back.
void DefaultActorBehaviour::TurnToTarget() {
    constexpr float speed = 720;  // degrees a second
    const Vector3 way = (_actor.currentTarget->Position() - _actor.transform.Position()).WithY(0);
    if (way.SqrLength() == 0) return;
    _actor.transform.SetRotation(
        Quaternion::RotateTowards(_actor.transform.Rotation(), Quaternion::LookRotation(way), speed * Time().Delta()));
}

void DefaultActorBehaviour::StrikeWhenDue() {
    if (_actor.attackTimer > 0) return;
    _actor.attackTimer = _actor.timeBetweenAttack;
    if (_actor.inRoom && (!_actor.currentTarget || !MayStrikeFromHere())) {
        _actor.isFighting = false;
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::PlayAnimation, &_actor, {"Idle"},
                                                         Target::All.LatestOnly());
        return;
    }
    if (!TickMeleeAttacks()) Attack();
}

bool DefaultActorBehaviour::IsTargetInReach() const {
    const auto* other = _actor.currentTarget->GetComponentInParent<CombatActorBase>();
    const float bodies = _actor.currentSize + (other ? other->currentSize : 0);
    return _distanceToTarget <= 1.5f * _actor.currentHeight || _distanceToTarget < bodies + _minAddAttackDistance;
}

// In a room the target has to be within reach of the blow, except in modes with teams.
bool DefaultActorBehaviour::MayStrikeFromHere() const {
    return !_actor.inRoom || _actor.IsInTeam() || IsTargetInReach();
}

void DefaultActorBehaviour::FallWhenDead() {
    if (_actor.dead && _actor.checkDeathGetUp && _actor.Ragdoll() && IsAnimated(_actor))
        _actor.interactableGravyObject->ActivatRagdoll();
}

// Lets the player mount the actor while it is calm and stands on its feet.
void DefaultActorBehaviour::UpdateEnterTrigger() {
    if (!_actor.enterTrigger) return;
    const auto* body = _actor.interactableGravyObject.Get();
    const bool busy = _actor.fire.burned || _actor.freezed || _actor.isFighting || _actor.roped ||
                      !_actor.walk.IsGrounded() || (body && (body->rail || body->holded));
    if (_actor.dead || !IsAnimated(_actor) || (!_actor.posses && busy)) {
        if (_actor.enterTrigger->gameObject.ActiveInHierarchy() && _actor.enterTrigger->playerIn)
            _actor.enterTrigger->DisableButton();
        _actor.enterTrigger->Disable();
    } else {
        _actor.enterTrigger->Enable();
    }
}

void DefaultActorBehaviour::LaserAttack() { _actor.stalker->LaserAttack(_actor.currentTarget.Get(), true); }

void DefaultActorBehaviour::UseSuperpower(SuperPowerBase& power) {
    LoggerHelper::Log("DefaultActorBehaviour", _actor.Name() + " UseSuperpower()");
    power.SwitchActive(true, _actor.currentTarget.Get());
    _actor.animFighting = false;
    // The actor stands still during the power, since its legs take part in the pose.
    _actor.ActorNavMeshAgent->ResetPath();
    _actor.ActorNavMeshAgent->SetStopped(true);
}

void DefaultActorBehaviour::Attack() { _actor.Fight(); }

Transform* DefaultActorBehaviour::GetTarget() {
    Transform* target = _actor.GetTarget();
    if (_actor.currentTarget)
        _distanceToTarget = Vector3::Distance(_actor.transform.Position(), _actor.currentTarget->Position());
    return target;
}

void DefaultActorBehaviour::FixedTick() {
    _actor.walk.CheckGrounded();
    _actor.ride.Steer();
}

// --- Contacts ---

bool DefaultActorBehaviour::IsPartOfTarget(const Collider& other) const {
    const Transform& target = *_actor.currentTarget;
    return other.transform.IsChildOf(target) || target.IsChildOf(other.transform);
}

bool DefaultActorBehaviour::IsWithin(const Collider& other, float distance) const {
    const auto* actor = other.GetComponentInParent<CombatActorBase>();
    return Vector3::Distance(other.transform.Position(), _actor.transform.Position()) <
           _actor.currentSize + (actor ? actor->currentSize : 0) + distance;
}

void DefaultActorBehaviour::BeginFight() {
    _actor.ActorNavMeshAgent->DisableAgent();
    _actor.isFighting = true;
}

// Lets a parasite infest its victim. Returns whether nothing else has to be done about this contact.
bool DefaultActorBehaviour::Bite(Collider& other) {
    if (_actor.typeOfActor != TypeOfActor::Parasite || (other.Tag() != "Animal" && other.Tag() != "Allies"))
        return false;
    auto* victim = other.GetComponent<CombatActorBase>();
    if (!victim) return false;
    if (victim->freezed) return true;
    if (other.Tag() == "Allies") {
        if (!victim->transformable || victim->posses) return true;
        victim->zombie = true;
    }
    if (!_actor.IsMine()) return true;
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::StartTransformation, victim, {}, Target::All);
    if (_actor.dieSound) _actor.dieSound->transform.SetParent(nullptr);  // plays to its end without the parasite
    _actor.Remove();
    return true;
}

void DefaultActorBehaviour::OnTriggerStay(Collider& other) {
    if (_actor.ControlledByTornado() || _actor.freezed || Bite(other)) return;
    if (_actor.dead || !_actor.isActive || _actor.roped || other.Layer() == Layer::Default ||
        &other.gameObject == &_actor.gameObject)
        return;
    if (_actor.currentTarget && !IsPartOfTarget(other)) return;
    if (_actor.IsInTeam() || ModeRules::Current().FightsBosses()) _actor.currentTarget = GetTarget();
    if (!_actor.currentTarget || !IsPartOfTarget(other)) return;

    if (!_actor.stalker) {
        if (MayBeginFight(_actor) && MayStrikeFromHere()) BeginFight();
        return;
    }
    const bool player = other.Layer() == Layer::Character && PlayerBody::StruckAt(other);
    if ((player || !other.IsTrigger()) && !_actor.WallCheck()) BeginFight();
}

void DefaultActorBehaviour::OnTriggerExit(Collider& other) {
    if (_actor.stalker || _actor.ControlledByTornado() || _actor.dead || _actor.freezed || !_actor.currentTarget)
        return;
    if (_actor.interactableGravyObject && _actor.interactableGravyObject->LyingDown) return;
    const bool left = _actor.fightCollider && IsPartOfTarget(other) && !IsWithin(other, 1.5f);
    const bool playerLeft =
        other.Layer() == Layer::Character && _actor.currentTarget->GetComponentInParent<CharacterHealth>();
    if (left || playerLeft) _actor.StopFighting();
}

}  // namespace game
