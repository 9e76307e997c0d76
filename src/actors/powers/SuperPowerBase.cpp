#include "actors/powers/SuperPowerBase.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/UsualFrame.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "services/AdsManager.h"

namespace game {

MethodTable SuperPowerBase::Methods() {
    return Component::Methods().With({{"SetActive", &SuperPowerBase::SetActive, Caller::OwnerOrHost},
                                      {"SwitchFxes", &SuperPowerBase::SwitchFxes, Caller::OwnerOrHost},
                                      {"FinishAttack", &SuperPowerBase::FinishAttack, Caller::OwnerOrHost}});
}

void SuperPowerBase::Wake() {
    CombatActor = GetComponentInParent<CombatActorBase>(true);
    if (CombatActor) _useOnCurrentPlayer = true;
}

void SuperPowerBase::OnEnable() {
    if (isReloading) Rest();
    if (active) EndAttack();  // the routine that would have ended it stopped when the actor was hidden
}

void SuperPowerBase::Tell(std::string_view method, const ValueList& args, const Target& target) {
    if (DecidesFor(gameObject)) CustomGameplayTools::InvokeActionForAllGameTypes(method, this, args, target);
}

// --- Attacks ---

void SuperPowerBase::SwitchActive(bool activate, Transform* target) {
    Tell(&SuperPowerBase::SetActive, {activate, identificator}, Target::All.LatestOnly());
    targetOfPower = target;
    Tell(&SuperPowerBase::SwitchFxes, {activate, identificator}, Target::All.LatestOnly());
}

void SuperPowerBase::SetActive(bool activate, int id) {
    if (id == identificator && std::exchange(active, activate) != activate) ShowSwitched(activate);
}

void SuperPowerBase::SwitchFxes(bool activate, int id) {
    if (id != identificator) return;
    for (const auto& effect : attackFx)
        if (effect) effect->SetActive(activate);
}

void SuperPowerBase::OnAnimEventAttack() {
    LoggerHelper::Log("[SuperPowerBase] OnAnimEventAttack 0");
    if (!StrikesWithPose()) return;
    ShowStrike();
    if (DecidesFor(gameObject)) Attack();
}

// Returns the time between two strikes in whole frames: the wait ends with a frame, and the strike comes in the next
// one.
static float PauseOf(float delay) { return (std::ceil(delay / UsualFrame - 0.01f) + 1) * UsualFrame; }

Routine SuperPowerBase::Attacking() {
    isAble = false;
    constexpr float rounding = 1e-4f;  // seconds
    for (float elapsed = 0, waited = rounding; elapsed < attackTime && !isReloading;) {
        const float seconds = Time().Delta(), pause = PauseOf(attacksDelayTime);
        elapsed += seconds;
        waited += seconds;
        OnAttack();
        for (; waited >= pause && !isReloading; waited -= pause) Attack();
        co_await NextFrame();
    }
    if (!isReloading) EndAttack();
}

void SuperPowerBase::PlayPose(const char* key) {
    if (!CombatActor) return;
    if (DecidesFor(gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::PlayAnimation, CombatActor.Get(), {key},
                                                         Target::All);
    ending.Stop();
    if (StrikesWithPose()) ending = StartRoutine(EndWithPose(key));
}

Routine SuperPowerBase::EndWithPose(std::string state) {
    constexpr double patience = 0.4;  // seconds that the animator may need to reach the state
    for (double end = Time().Now() + patience; active;) {
        const Animator* body = CombatActor ? CombatActor->anim.Get() : nullptr;
        if (body && body->Enabled() && CombatActor->IsInState({state}))
            end = Time().Now() + 0.05;
        else if (Time().Now() >= end)
            break;
        TurnToTarget();
        co_await NextFrame();
    }
    if (active) EndAttack();
}

void SuperPowerBase::EndAttackIn(float seconds) {
    ending.Stop();
    ending = StartRoutine(EndLater(seconds));
}

Routine SuperPowerBase::EndLater(float seconds) {
    co_await Seconds(seconds);
    EndAttack();
}

void SuperPowerBase::TurnToTarget() const {
    if (!CombatActor || !targetOfPower) return;
    Transform& body = CombatActor->transform;
    const Vector3 way = (targetOfPower->Position() - body.Position()).WithY(0);
    if (way.Length() > 0.01f)
        body.SetRotation(Quaternion::Slerp(body.Rotation(), Quaternion::LookRotation(way), Time().Delta() * 30));
}

void SuperPowerBase::OnAttack() {
    Transform* target = CombatActor ? CombatActor->currentTarget.Get() : nullptr;
    if (!target || target->Layer() == Layer::Character) return;
    if (lastTarget != target) {
        lastTarget = target;
        combatActorTarget = target->GetComponent<CombatActorBase>();
    }
    if (combatActorTarget && combatActorTarget->dead) EndAttack();
}

void SuperPowerBase::EndAttack() { Tell(&SuperPowerBase::FinishAttack, {identificator}); }

void SuperPowerBase::FinishAttack(int id) {
    LoggerHelper::Log("[SuperPowerBase] FinishAttack 0");
    if (id != identificator) return;
    attackingRoutine.Stop();
    ending.Stop();
    lastTarget = {};
    combatActorTarget = {};
    if (CombatActor) {
        CombatActor->ActorAnimator->SetBool("inFightLayer", false);
        if (!CombatActor->dead && !CombatActor->manikin && !CombatActor->freezed && DecidesFor(gameObject))
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::PlayAnimation, CombatActor.Get(),
                                                             {"Idle"}, Target::All.LatestOnly());
    }
    SwitchActive(false, nullptr);
    if (IsTakenOver()) StartRoutine(EndForAll());
    Rest();
}

bool SuperPowerBase::IsTakenOver() const {
    const NetworkView* view = ViewOf(gameObject);
    return view && view->IsAskedFor();
}

// Ends the attack on all devices once the server has given the control to this device: the call has no effect before.
Routine SuperPowerBase::EndForAll() {
    SetActive(false, identificator);
    while (IsTakenOver()) co_await NextFrame();
    EndAttack();
}

void SuperPowerBase::Rest() {
    rest.Stop();
    rest = StartRoutine(Reload());
}

Routine SuperPowerBase::Reload() {
    isAble = false;
    isReloading = true;
    co_await RealSeconds(pauseTime);
    isReloading = false;
    isAble = true;
}

// --- Damage ---

void SuperPowerBase::BeginDamagePass() { struck.clear(); }

void SuperPowerBase::RemoveCollidersNotInAngle(std::vector<Collider*>& colliders, float attaclAngle) const {
    const NetPlayer* spared = _useOnCurrentPlayer ? nullptr : NetPlayer::Instance();
    std::erase_if(colliders, [&](const Collider* collider) {
        const Vector3 way = (collider->transform.Position() - transform.Position()).WithY(0);
        return (spared && collider->transform.IsChildOf(spared->transform)) ||
               Vector3::Angle(transform.Forward(), way) > attaclAngle;
    });
}

float SuperPowerBase::Growth() const { return CombatActor ? std::max(CombatActor->transform.LocalScale().y, 1.0f) : 1; }

Vector3 SuperPowerBase::Origin() const {
    const Vector3 place = transform.Position();
    return CombatActor ? place.WithY(std::min(place.y, CombatActor->transform.Position().y + HighestOrigin)) : place;
}

std::vector<Collider*> SuperPowerBase::Reached(Vector3 center, float radius) const {
    auto reached = Physics().OverlapSphere(center, radius, attackLayers, Triggers::Ignore);
    if (CombatActor)
        std::erase_if(reached, [&](const Collider* each) { return each->transform.IsChildOf(CombatActor->transform); });
    return reached;
}

Collider* SuperPowerBase::Nearest(std::vector<Collider*> colliders) const {
    // In a fight of several, dead bodies and the actor's own side are often nearer than any victim.
    std::erase_if(colliders, [this](const Collider* each) { return !CanMakeDamage(each->transform); });
    const auto distance = [this](const Collider* each) {
        return (each->transform.Position() - transform.Position()).SqrLength();
    };
    const auto nearest = std::ranges::min_element(colliders, {}, distance);
    return nearest == colliders.end() ? nullptr : *nearest;
}

bool SuperPowerBase::IsFoe(const CombatActorBase& other) const {
    return CombatActor && CombatActor->targets.IsEnemy(other);
}

bool SuperPowerBase::HurtsPlayers() const { return CombatActor && CombatActor->targets.HuntsPlayers(); }

// Whether this is a part of a player. Friends in a room are on another layer than the player of this device.
static bool IsPlayer(const Transform& part) { return part.Layer() == Layer::Character || part.Layer() == Layer::Local; }

void SuperPowerBase::MakeDamage(Transform& item) {
    Hittable* victim = nullptr;
    if (IsPlayer(item)) {
        if (HurtsPlayers()) victim = PlayerBody::Above(item);
    } else if (auto* actor = item.GetComponentInParent<CombatActorBase>(); actor && IsFoe(*actor)) {
        victim = actor->health.Get();
    }
    if (victim && IsFirstHit(*victim)) victim->TakeHit({.amount = damage, .countsForPlayer = false, .by = *this});
}

bool SuperPowerBase::IsFirstHit(Hittable& victim) {
    const bool first = !std::ranges::count(struck, Ref(victim));
    if (first) struck.emplace_back(victim);
    return first;
}

bool SuperPowerBase::CanMakeDamage(const Transform& item) const {
    if (AdsManager::IsTransformOwnedByAdWatchingPlayer(&item)) return false;
    if (IsPlayer(item)) return HurtsPlayers();
    const auto* actor = item.GetComponentInParent<CombatActorBase>();
    return actor && !actor->dead && IsFoe(*actor);
}

}  // namespace game
