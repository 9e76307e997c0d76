#include "actors/ActorWalk.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/FightSoundsManager.h"
#include "actors/behaviour/Locomotion.h"
#include "actors/kinds/Stalker.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Static.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "weapons/PlayerShield.h"

namespace game {

void ActorWalk::Tick() {
    if (_actor.inRoom && !_actor.IsMine())
        ShowMotion();
    else
        walkVelocity = _actor.ActorNavMeshAgent->GetAgentVelocity();
    before = _actor.transform.Position();
}

// Measures the speed of an actor that another device moves, so that its legs keep pace.
void ActorWalk::ShowMotion() {
    const Vector3 here = _actor.transform.Position();
    const float seconds = Time().Delta();
    if (seconds > 0) walkVelocity = Vector3::Lerp(walkVelocity, (here - before) / seconds, std::min(8 * seconds, 1.0f));
    _actor.ActorAnimator->SetFloat("Speed",
                                   walkVelocity.WithY(0).Length() / (_actor.stride * _actor.transform.LossyScale().y));
    if (walkVelocity.WithY(0).Length() > 0.5f && _actor.IsInState({"mixamo_com_run"})) SoundSteps();
}

void ActorWalk::SoundSteps() const {
    const auto& sounds = _actor.walkSounds;
    if (sounds && sounds->audioSource && !sounds->audioSource->IsPlaying()) sounds->PlayRandomSound();
}

// Returns a point on the navigation mesh near `goal`, which is at the target or on the way there. The result is kept
// for a moment, since most hunters of a target ask for the same point.
static std::optional<Vector3> GroundBeside(const Transform& target, Vector3 goal) {
    struct Ground {
        Vector3 goal;
        double found = -1;  // game time
        std::optional<Vector3> place;
    };
    static Static<std::unordered_map<int, Ground>> known;  // by id of the target
    constexpr size_t most = 500;
    constexpr double lasts = 0.1;   // seconds
    constexpr float alike = 0.03f;  // metres
    if (known->size() > most) known->clear();
    Ground& ground = (*known)[target.Id()];
    const double now = Time().Now();
    if (ground.found < 0 || now > ground.found + lasts || Vector3::Distance(ground.goal, goal) > alike) {
        auto place = Navigation().Nearest(goal, 2.5f);
        if (place && std::abs(place->y - goal.y) >= 4) place = Navigation().Nearest(goal + Vector3::Up * 0.1f, 1);
        ground = {goal, now, place};
    }
    return ground.place;
}

// Whether the actor stands at the shield that its target, the player, is in.
static bool IsAtShield(const CombatActorBase& actor) {
    if (!LocalPlayer::Is(*actor.currentTarget)) return false;
    const PlayerShield* shield = LocalPlayer::Instance()->Shield();
    return shield &&
           Vector3::Distance(actor.transform.Position(), shield->transform.Position()) < shield->Radius + actor.girth;
}

// Whether the actor stands at the vehicle in which its target, a player, sits. It can't strike him there, and if it
// walked on, it would push the vehicle away or end up in it.
static bool IsAtVehicle(const CombatActorBase& actor) {
    const Transform& target = *actor.currentTarget;
    if (!target.GetComponent<IVehicle>() || target.GetComponent<CombatActorBase>() || PlayerBody::StruckAt(target))
        return false;
    constexpr float waist = 1, gap = 1;  // metres
    const auto touched = Physics().OverlapSphere(actor.transform.Position() + Vector3::Up * waist, actor.girth + gap,
                                                 Layer::Mask(Layer::GravyGunObject), Triggers::Ignore);
    return std::ranges::any_of(touched, [&](const Collider* part) { return part->transform.IsChildOf(target); });
}

void ActorWalk::GoToTarget() {
    const auto* ragdoll = _actor.Ragdoll();
    const RagdollState state = ragdoll ? ragdoll->State() : RagdollState::Animated;
    const bool held = _actor.interactableGravyObject && _actor.interactableGravyObject->holded;
    if (_actor.roped) {  // also stops an actor that was on its way
        _actor.ActorNavMeshAgent->SetStopped(true);
        _actor.SetIdle(false);
    }
    if (_actor.dead || _actor.isFighting || _actor.freezed || _actor.roped || _actor.posses || held ||
        state == RagdollState::Ragdolled)
        return;
    game::ActorNavMeshAgent& feet = *_actor.ActorNavMeshAgent;
    if (state == RagdollState::WaitStablePosition) return feet.DisableAgent();

    if (!_actor.currentTarget) _actor.currentTarget = _actor.GetTarget();
    const auto& agent = _actor.meshAgent;
    if (!_actor.currentTarget) {
        _actor.SetIdle(false);
        if (agent && agent->IsOnMesh()) feet.SetStopped(true);
        return;
    }
    feet.EnableAgent();
    const bool waits = IsAtShield(_actor) || IsAtVehicle(_actor);
    feet.SetStopped(waits);
    if (waits) return _actor.SetIdle(false);
    if (_actor.stalker) _actor.stalker->DeactivateLaser();
    if (!agent || !agent->IsOnMesh()) return;

    const Vector3 here = _actor.transform.Position();
    Vector3 goal = _actor.currentTarget->Position();
    const bool reachable = CanReachTarget(goal);
    const bool stuck = !reachable && Vector3::Distance(here, goal) < 5;
    if (stuck || (!_actor.inRoom && !FitsBeside(*_actor.currentTarget))) {
        _actor.SetIdle(false);
        _actor.TryToChangeTarget();
        return;
    }
    if (!reachable) goal = Vector3::Lerp(goal, here, 0.3f);

    const auto place = GroundBeside(*_actor.currentTarget, goal);
    if (place) {
        feet.SetDestination(*place);
        SoundSteps();
    }
    StepAside();
    CheckAnimators(place.value_or(goal));
}

// The places of all actors when the frame began, as everyone who walks has to avoid all others.
struct Bystander {
    Vector3 place;
    float girth;
    Ref<CombatActorBase> actor;
};
static const std::vector<Bystander>& Bystanders() {
    struct Crowd {
        int64_t frame = -1;
        std::vector<Bystander> all;
    };
    static Static<Crowd> crowd;
    if (std::exchange(crowd->frame, Time().Frame()) != Time().Frame()) {
        crowd->all.clear();
        for (const auto& actor : ActorsController::Instance()->CombatActors)
            if (actor) crowd->all.push_back({actor->transform.Position(), actor->girth, actor});
    }
    return crowd->all;
}

void ActorWalk::StepAside() {
    const auto& agent = _actor.meshAgent;
    if (!agent) return;
    const float seconds = Time().Delta(), quickness = std::min(15 * seconds, 1.0f);
    const Vector3 here = _actor.transform.Position(), way = agent->Destination() - here;
    const Vector3 own = _actor.ActorNavMeshAgent->GetAgentVelocity();
    Vector3 velocity = own;
    bool detours = false;
    for (const auto& [place, girth, other] : Bystanders()) {
        const float near = _actor.girth + girth + 0.5f;  // the other actor may have moved since the frame began
        if (std::abs(here.x - place.x) > near || std::abs(here.z - place.z) > near) continue;
        if (!other || other == &_actor || other->transform.Parent() == &_actor.transform) continue;
        const Vector3 between = (here - other->transform.Position()).WithY(0);
        const float room = _actor.girth + other->girth, distance = between.Length();
        if (distance >= room) continue;
        // Two actors on the same spot must part in opposite directions.
        const Vector3 away = distance > 0.01f            ? between / distance
                             : _actor.Id() < other->Id() ? Vector3::Right
                                                         : Vector3::Left;
        // The closer the other actor, the faster this one moves away.
        const float push = (1 - distance / room) * agent->speed - Vector3::Dot(velocity, away);
        if (push <= 0) continue;
        velocity += away * push * quickness;
        if (&other->transform == _actor.currentTarget.Get() || Vector3::Dot(way, away) >= 0) continue;
        detours = true;  // the other actor stands in the way
        const Vector3 round = Vector3::Cross(Vector3::Up, away);
        if (detourSide == 0) detourSide = Vector3::Dot(velocity, round) < 0 ? -1 : 1;
        velocity += round * detourSide * push * quickness;
    }
    if (!(velocity == own)) _actor.ActorNavMeshAgent->SetVelocity(velocity);

    // If a wall blocks this side, the actor tries the other one.
    barred = detours && own.Length() < agent->speed * 0.1f ? barred + seconds : 0;
    if (!detours) detourSide = 0;
    if (barred > 0.5f) {
        detourSide = -detourSide;
        barred = 0;
    }
}

// Returns how high the ceiling is above a target, 100 m at most. The result is kept for a moment, since all hunters ask
// in every frame.
static float CeilingOver(const Transform& target) {
    struct Ceiling {
        double measured = -1;  // game time
        float height = 0;
    };
    static Static<std::unordered_map<int, Ceiling>> known;  // by id of the target
    constexpr size_t most = 500;
    constexpr double lasts = 0.2;  // seconds
    constexpr float tallest = 100;
    if (known->size() > most) known->clear();
    Ceiling& ceiling = (*known)[target.Id()];
    if (const double now = Time().Now(); ceiling.measured < 0 || now > ceiling.measured + lasts) {
        const RaycastHit hit =
            Physics().Raycast({target.Position(), Vector3::Up}, tallest, Layer::Mask(Layer::Default), Triggers::Ignore);
        ceiling = {now, hit ? hit.distance : tallest};
    }
    return ceiling.height;
}

bool ActorWalk::FitsBeside(const Transform& target) const {
    const float height = _actor.currentHeight;
    const auto fits = [&] {
        if (LocalPlayer::Is(target)) return LocalPlayer::Instance()->maxUnitHeight >= height;
        return CeilingOver(target) >= height;
    };
    if (fits()) return true;
    const auto* car = target.GetComponent<Trundor::CarController>();
    return car && car->IsWeapon;
}

float ActorWalk::GetMaxDistanceToTarget(const IActorTarget& target) const {
    return std::max((target.Size() + _actor.currentSize) * 0.5f, _actor.girth) + 0.2f;
}

bool ActorWalk::CanReachTarget(Vector3 point) const {
    return Locomotion::CanReachTarget(point, _actor.transform.Position());
}

bool ActorWalk::CanReachTarget(Vector3 point, Vector3& lastPathPoint) const {
    const NavPath path = Navigation().FindPath(_actor.transform.Position(), point);
    lastPathPoint = path.status == PathStatus::Partial ? path.corners.back() : point;
    return path.status != PathStatus::Invalid;
}

void ActorWalk::CheckAnimators(Vector3 point) {
    const float speed = _actor.ActorNavMeshAgent->GetAgentVelocityMagnitude();
    _actor.ActorAnimator->SetFloat("Speed", speed / (_actor.stride * _actor.transform.LossyScale().y));
    if (speed > 0)
        _actor.SetAnimatorsRun();
    else if (!_actor.isFighting && !CanReachTarget(point))
        _actor.SetIdle(false);
}

bool ActorWalk::IsGrounded() {
    if (std::exchange(groundIsOld, false)) isGrounded = TouchesGround();
    return isGrounded;
}

bool ActorWalk::TouchesGround() const {
    const Transform& transform = _actor.transform;
    // Whether the ray has met ground of the map, or the upper side of anything else: the side of a wall or car doesn't
    // carry the actor. Living actors carry only mounts, as they would walk away from under anybody else.
    const auto carries = [&](const RaycastHit& hit) {
        if (hit.collider->Layer() == Layer::Default) return true;
        const auto* other = hit.collider->GetComponentInParent<CombatActorBase>();
        return hit.normal.y > 0.5f && other != &_actor && (!other || other->dead || _actor.posses);
    };
    const Vector3 start = transform.Position() + Vector3::Up;
    for (Vector3 side : {Vector3(), transform.Forward(), transform.Right(), -transform.Forward(), -transform.Right()}) {
        const Vector3 way = side * _actor.widthGroundCheck + Vector3::Down * _actor.heightGroundCheck;
        const auto below = Physics().RaycastAll({start, way}, way.Length(), Layer::Mask(Layer::Default) | Layer::Bodies,
                                                Triggers::Ignore);
        if (std::ranges::any_of(below, carries)) return true;
    }
    return false;
}

void ActorWalk::PlaceAgent() {
    NavAgent& agent = *_actor.meshAgent;
    const Vector3 position = _actor.transform.Position();
    agent.updatePosition = agent.updateRotation = false;
    if (agent.IsOnMesh()) agent.Warp(position);
    agent.SetNextPosition(position);
    _actor.transform.SetPosition(position);
    agent.updatePosition = agent.updateRotation = true;
}

}  // namespace game
