// Death, removal and resurrection of an actor.

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/HS_Rotator.h"
#include "actors/SeenBounds.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/Stalker.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/ModeRules.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Renderer.h"
#include "modes/arena/TeamsManager.h"
#include "online/session/Allowance.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/CharacterHealth.h"
#include "scene/Map.h"
#include "services/AnalticsManager.h"

namespace game {

// --- Death ---

void CombatActorBase::Die(bool erase, bool, bool resetAllTriggers) {
    const bool vorlim = typeOfActor == TypeOfActor::Vorlims;
    if (!dead) {
        CloudAnalyticManager::TryTriggerEvent("character_dies");
        if (const auto map = Map::Instance()) map->IncreaseMissionValue(Map::TypeOfMission::Kill);
        if (rotator) rotator->SetEnabled(false);
        for (const auto& power : superPowers)
            if (power) power->FinishAttack(power->identificator);
        if (health) {
            health->currentHp = 0;
            health->immortal = false;
        }
        FinishSpecialAttacks();
        SetIsDead(true);
        GoLimp(erase || vorlim);
        if (anim && anim->Enabled() && !anim->CurrentState().Is("mixamo_com_dead")) {
            if (resetAllTriggers) ResetAllTriggers();
            Tell(&CombatActorBase::PlayAnimation, {"Death"}, Target::All.LatestOnly());
        }
        if (fightCollider) fightCollider->SetEnabled(false);
        if (auto* list = ActorsController::Instance()) {
            std::erase(list->CombatActors, this);
            if (!vorlim) list->DeadActors.emplace_back(this);
        }
        OnDie->Raise(this);
        if (IsInTeam()) Tell(&CombatActorBase::DestroyMeDelay, {3.0f}, Target::All.LatestOnly());
        TryHideInCarButton();
        CustomizableBehaviour_FinishInteraction();
    }
    if (!vorlim && DefaultTypeOfActor != TypeOfActor::Vorlims) return;
    if (bloodFx && !erase) {  // Vorlims leave nothing behind but a puff
        bloodFx->GetTransform().SetParent(nullptr);
        bloodFx->SetActive(true);
        Destroy(*bloodFx, 2);
    }
    Remove();
}

void CombatActorBase::ToolGunDie(const CallInfo& info) { info.replayed ? ShowAsDead() : Die(); }

// Called on the device of a player who joined after the actor's death.
void CombatActorBase::ShowAsDead() {
    auto* list = ActorsController::Instance();
    // This device knows of the death already.
    if (!list || std::ranges::count(list->DeadActors, Ref<CombatActorBase>(this))) return;
    std::erase(list->CombatActors, this);
    list->DeadActors.emplace_back(this);
    if (health) health->currentHp = 0;
    SetIsDead(true);
    GoLimp(true);
}

// Starts the special attacks of dying actors, and ends all others.
void CombatActorBase::FinishSpecialAttacks() {
    if (CurrentBehaviorType() == ActorBehaviorType::Angel) return;
    using game::SpecialAttacks::SpecialAttackType;
    for (const auto& attack : SpecialAttacks) {
        if (!attack) continue;
        if (attack->SpecialAttackType == SpecialAttackType::OnDeath)
            attack->Tick(currentTarget.Get());
        else if (attack->IsPlaying)
            attack->FinishAttack();
    }
}

// Returns by how many degrees the visible body leans.
static float Tilt(const CombatActorBase& actor) {
    return actor.visual ? Vector3::Angle(actor.visual->GetTransform().Up(), Vector3::Up) : 90;
}

// Fits the collider of a dead actor to its visible parts.
static void FitDeathCollider(CombatActorBase& actor) {
    auto* solid = dynamic_cast<BoxCollider*>(actor.deathCollider.Get());
    if (!solid || !actor.visual) return;
    const Bounds seen = SeenBounds(*actor.visual, actor.transform);
    if (seen.extents == Vector3::Zero) return;
    solid->SetCenter(seen.center);
    solid->SetSize(seen.Size());
}

// Tips the body over onto its side. It turns about its feet, so it is raised to keep the lower side out of the ground.
static Routine TipOver(CombatActorBase& actor) {
    const Ref<InteractableGravyObject> igo = actor.interactableGravyObject;
    const Ref<Body> body = igo->GORigidbody;
    const auto* side = dynamic_cast<const BoxCollider*>(actor.deathCollider.Get());
    const float below = side ? side->Size().y / 2 - side->Center().y : 0;
    float risen = 0;
    const double end = Time().Now() + 1.2;  // game time at which the clip is certainly over
    while (Time().Now() < end && actor.dead && body && igo && !igo->holded && actor.anim->Enabled()) {
        const float tilt = std::min(Tilt(actor), 90.0f) * DegreesToRadians;
        const float rise = below * actor.transform.LossyScale().y * std::sin(tilt);
        const Vector3 shift = Vector3::Up * (rise - risen);
        // If a car pulls the body along meanwhile, physics raises it.
        if (igo->IsMine() && body->IsKinematic()) actor.transform.SetPosition(actor.transform.Position() + shift);
        risen = rise;
        FitDeathCollider(actor);
        co_await NextFrame();
    }
}

// Whether the dead body lies on something that can't move. Trucks, gondolas and loose things can, and take it along.
static bool LiesOnGround(const CombatActorBase& actor) {
    const Bounds solid = actor.deathCollider->GetBounds();
    const Vector3 under = (solid.extents * 0.8f).WithY(0.1f);
    const auto near = Physics().OverlapBox(solid.center.WithY(solid.Min().y), under, Quaternion::Identity, QueryLayers,
                                           Triggers::Ignore);
    const auto isLift = [](const Collider* each) { return each->GetComponentInParent<MovingFloor>(); };
    return std::ranges::any_of(near, [](const Collider* each) { return !each->GetBody(); }) &&
           std::ranges::none_of(near, isLift);  // at its lowest, a lift stands on the ground
}

// Lets a dead body fall if it was in the air, keeps it where it comes to rest on the ground, and lets it fall again
// when that ground is gone.
static Routine LieDown(CombatActorBase& actor) {
    const Ref<InteractableGravyObject> igo = actor.interactableGravyObject;
    const Ref<Body> body = igo->GORigidbody;
    // An actor that was knocked over before it died doesn't get up. If it lies, it keeps its pose.
    igo->StopGetUpNonHumanoidAfterThrowCoroutine();
    Tweens::Kill(actor.transform);
    const bool wasDead = actor.IsInState({"mixamo_com_dead"});  // loaded from a saved map, and lies already
    if (!actor.Flies() && !wasDead) actor.SetAnimatorEnabled(Tilt(actor) < 45);
    if (actor.anim && actor.anim->Enabled()) {
        body->SetKinematic(true);
        co_await TipOver(actor);
    }
    if (!actor.dead || !body || !igo) co_return;
    igo->waitKinematic = true;  // turned upright when it touches the ground, it would stay behind a train
    FitDeathCollider(actor);
    const auto fall = [&] {
        body->SetKinematic(false);
        body->SetUsesGravity(true);
    };
    if (igo->IsMine()) fall();
    for (float still = 0;;) {
        if (body->IsKinematic())
            co_await Seconds(0.3f);
        else
            co_await NextPhysicsStep();
        if (!actor.dead || !body || !igo) co_return;
        if (igo->holded || igo->fixKinematic || !igo->IsMine()) {
            still = 0;
        } else if (body->IsKinematic()) {
            if (!LiesOnGround(actor)) fall();
        } else {
            still = body->Velocity().Length() > 0.1f ? 0 : still + Time().PhysicsStep();
            if (still < 0.5f) continue;
            still = 0;
            if (LiesOnGround(actor)) body->SetKinematic(true);
        }
    }
}

void CombatActorBase::GoLimp(bool silently) {
    auto* igo = interactableGravyObject.Get();
    ActorNavMeshAgent->DisableAgent();
    if (deathCollider) deathCollider->SetEnabled(true);
    if (igo && igo->setUseGravityOnTHrow && typeOfActor != TypeOfActor::Vorlims) {
        igo->SetRbKinematic(true);
        if (deathCollider && igo->GORigidbody) StartRoutine(LieDown(*this));
    }
    ride.StopAnsweringFireButton();
    if (!silently && dieSound) dieSound->PlayOneShot(dieSound->clip);
    if (stalker) {
        stalker->DeactivateLaser();
        stalker->SetAimWeight(0);
    }
    looks.ShowLivingParts(false);
    SetIsActiveFlag(false);
    isFighting = false;
    if (interactableCollider) interactableCollider->SetEnabled(false);
    if (!igo) return;
    igo->block = false;
    if (igo->qelRagdoll) Tell(&CombatActorBase::MakeMeRagdoll, {}, Target::All.LatestOnly());
}

void CombatActorBase::SetIsDead(bool value) {
    dead = value;
    if (dead) checkDeathGetUp = true;
    value ? mind.AddStatusEffect(StatusEffectType::Death) : mind.RemoveStatusEffect(StatusEffectType::Death);
}

void CombatActorBase::MakeMeRagdoll() {
    if (const auto* ragdoll = Ragdoll(); ragdoll && !ragdoll->IsRagdolled()) interactableGravyObject->ActivatRagdoll();
}

Vector3 CombatActorBase::CharacterVelocity() const {
    const Body* body = GetComponent<Body>();
    return body && !body->IsKinematic() ? body->Velocity() : walk.Velocity();
}

void CombatActorBase::CharacterEnable(bool on) {
    if (!on) return ActorNavMeshAgent->DisableAgent();
    if (!isActive || !IsMine() || mind.IsInterrupted()) return;
    // The behaviour has gone on while the actor lay on the ground, and still wants to walk.
    ActorNavMeshAgent->EnableAgent();
    ActorNavMeshAgent->SetStopped(false);
}

void CombatActorBase::Immortal() {
    if (health) health->immortal = true;
    constexpr const char* name = "Immortal";
    if (transform.Find(name)) return;  // the effect is running already
    GameObject& shine = gameObject.AddChild(name, signs ? signs->LocalPosition() : Vector3::Zero);
    const float size = std::max(currentHeight / 1.9f, 0.5f);
    shine.GetTransform().SetLocalScale(Vector3::One * (size / transform.LossyScale().y));
    BuildEffect("immortal", shine).OnStopped.Add([done = Ref<GameObject>(shine)] {
        if (done) Destroy(*done);
    });
}

// --- Tornado ---

void CombatActorBase::SetControlledByTornado(bool value) {
    if (value == _controlledByTornado) return;
    _controlledByTornado = value;
    const bool vorlim = typeOfActor == TypeOfActor::Vorlims;
    if (value) {
        if (vorlim) DieFromTornado();
        ActorNavMeshAgent->DisableAgent();
        animFighting = false;
    } else if (!vorlim) {
        ActorNavMeshAgent->DisableAgent();
        if (interactableGravyObject) {
            interactableGravyObject->SetHolded(false);
            interactableGravyObject->Push({}, 0);
        }
        DieFromTornado();
    }
}

void CombatActorBase::DieFromTornado() {
    if (dead) return;
    if (typeOfActor != TypeOfActor::Vorlims) return Die(true, false, false);
    if (!_controlledByTornado) return;
    delayedDeath.Stop();
    delayedDeath = StartRoutine(DieDelayed(2.5f));
}

Routine CombatActorBase::DieDelayed(float delay) {
    while (_controlledByTornado) co_await NextFrame();
    co_await RealSeconds(delay);
    Die(true, false, true);
}

// --- Removal ---

void CombatActorBase::DestroyMeDelay(float delay) {
    if (inRoom && IsMine())
        if (NetworkView* shell = ViewOf(gameObject))
            shell->Call(&RealtimeAssetBundleHandler::BlockRespawn, Target::All.LatestOnly());
    CallLater(&CombatActorBase::DestroyMe, delay);
}

void CombatActorBase::DestroyMe() {
    if (!inRoom) return Remove();
    NetworkView* view = ViewOf(gameObject);
    if (!view || !view->IsMine()) return;
    if (IsInTeam()) {
        static Static<Allowance> returns{1.0, 2.0};  // several devices may ask for it, and all are told
        if (!returns->Take(view->Id())) return;
        if (TeamsManager* teams = TeamsManager::Instance()) {
            teams->UpdateKills();
            teams->RespawnEnemy(*this);
        }
        ++Deaths;
        return;
    }
    if (auto* list = ActorsController::Instance()) {
        std::erase(list->CombatActors, this);
        list->RemoveEnemy(*this);
    }
    Realtime().DestroyForAll(view->gameObject);
}

void CombatActorBase::Remove() { Destroy(gameObject); }

void CombatActorBase::StartDisolve() { StartRoutine(Disolve()); }

Routine CombatActorBase::Disolve() {
    co_await looks.Disolve();
    Tell(&CombatActorBase::DestroyMe, {}, Target::All.LatestOnly());
}

// --- Resurrection ---

void CombatActorBase::ToolGunResurrect() { StartRoutine(Resurrect(false, false)); }

Routine CombatActorBase::Resurrect(bool, bool instantStand) {
    if (!freezed && !dead) co_return;
    checkDeathGetUp = false;
    if (freezed) UnFreeze();
    if (Ragdoll()) {
        interactableGravyObject->GettingUp();
        while (Ragdoll() && Ragdoll()->State() != RagdollState::Animated) co_await NextFrame();
    }
    if (instantStand) SetAnimatorTrigger("Idle");
    if (auto* rider = GetComponentInChildren<CharacterHealth>(true)) {
        rider->died = false;
        rider->gameObject.SetActive(true);  // the death of the rider has switched it off
    }
    if (rotator) rotator->SetEnabled(true);
    if (deathCollider) deathCollider->SetEnabled(false);
    if (health) health->currentHp = health->maxHP;
    if (interactableCollider) interactableCollider->SetEnabled(true);
    if (interactableGravyObject) {
        StartRoutine(interactableGravyObject->BlockNormalizeFor(1));
        // Something that is tied to a standing character would be pushed along by his limbs for ever.
        if (!Ragdoll() || interactableGravyObject->GetTiedObjects().empty())
            interactableGravyObject->SetRbKinematic(false);
        interactableGravyObject->block = false;
        interactableGravyObject->StartGetUpNonHumanoidAfterThrowCoroutine(true, 0);
    }
    looks.ShowLivingParts(true);
    if (fightCollider) fightCollider->SetEnabled(true);
    fire.burnHp = 100;
    // Players who join later hear of the fire, but not of the death that has ended it.
    if (std::exchange(fire.burned, false)) Tell(&CombatActorBase::SyncFire, {false}, Target::Others.LatestOnly());
    if (!Ragdoll()) {
        SetAnimatorEnabled(true);
        Tell(&CombatActorBase::PlayAnimation, {"Idle"}, Target::All.LatestOnly());
        if (interactableGravyObject) interactableGravyObject->SetRbGravity(true);
    }
    SetIsDead(false);  // dead actors cannot be activated
    if (auto* list = ActorsController::Instance()) {
        Enlist();
        std::erase(list->DeadActors, this);
        if (list->IsSomeActorActive()) Activate();
    }
    if (WasActive) SetIsActiveFlag(true);
    if (sound) sound->SetEnabled(true);
}

void CombatActorBase::ForceAwakeFromDeath(Vector3 position, Quaternion rotation) {
    _respawnPosition = position;
    respawnId = Random().Range(1, 1000);
    const bool walked = meshAgent && meshAgent->Enabled();
    if (meshAgent) {
        meshAgent->updatePosition = meshAgent->updateRotation = false;
        meshAgent->Warp(position);
        meshAgent->updatePosition = meshAgent->updateRotation = true;
        SetPosition(meshAgent->IsOnMesh() ? meshAgent->NextPosition() : position);
    } else {
        SetPosition(position);
    }
    const bool fallenBoss = dead && ModeRules::Current().FightsBosses();
    if (fallenBoss) Log::Error(std::string("ERROR __ ForceAwakeFromDeath ") + (walked ? "True" : "False"));
    SetRotation(rotation);
    _netPosition = position;
    _netRotation = rotation;
    if (walked && !fallenBoss)
        ActorNavMeshAgent->EnableAgent();
    else
        ActorNavMeshAgent->DisableAgent();
    StartRoutine(Resurrect(false, true));
    CallLater(&CombatActorBase::CheckCurrentPos, 1);
}

// Puts an actor back that fell through the ground while the ground was being loaded.
void CombatActorBase::CheckCurrentPos() {
    const Vector3 position = transform.Position();
    if (position.y >= _respawnPosition.y - 10) return;
    gameObject.SetActive(false);
    SetPosition(position.WithY(_respawnPosition.y));
    gameObject.SetActive(true);
}

}  // namespace game
