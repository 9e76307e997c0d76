#include "actors/EvilVehicleBrain.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/GameStatus.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/SeatedPlayers.h"
#include "weapons/Movement.h"
#include "world/MapBarrier.h"

namespace game {

void EvilVehicleBrain::Start() {
    RB = GetComponent<Body>();
    if (const auto* car = GetComponent<Trundor::CarController>()) size = car->Size;
    enterTrigger = GetComponentInChildren<CarEnterTrigger>(true);
}

void EvilVehicleBrain::Update() {
    if (!RB || ModeRules::Current().FightsInTeams()) return;
    if (evilMode) {
        if (!std::exchange(oneTime, true)) TurnEvil();
        if (!MovesHere(gameObject)) return StrikePlayer();
        target = FindPrey();
        if (!target) {
            braking = true;
            return;
        }
        StrikePlayer();
        if (pathPoints.empty())
            Plan();
        else
            Hunt();
    }
    // Looks again each time the car has moved by a part of the box, so that nothing slips through.
    const float speed = RB->Velocity().Length();
    if (Time().Now() < nextLook || speed <= 2 || RB->IsInHeap()) return;
    nextLook = Time().Now() + std::clamp(0.4f * checkBoxSize / speed, 0.02f, 0.2f);
    if (!IsCarried()) KnockOver();
}

// Whether the car stands on a part of the map that moves as fast, such as a train. People beside it there are not run
// over. Placed things don't count, as they may be the car's load.
bool EvilVehicleBrain::IsCarried() const {
    const RaycastHit ground = Physics().Raycast({transform.Position() + Vector3::Up, Vector3::Down}, 2,
                                                Layer::Mask(Layer::Default), Triggers::Ignore);
    return ground.body && (ground.body->VelocityAt(ground.point) - RB->Velocity()).WithY(0).Length() < 2;
}

// In a room the car hunts the nearest player.
Ref<Transform> EvilVehicleBrain::FindPrey() const {
    if (GameStatus::IsOnline()) {
        Transform* nearest = nullptr;
        const auto distance = [this](const Transform& prey) {
            return (prey.Position() - transform.Position()).SqrLength();
        };
        for (NetPlayer* player : FindComponents<NetPlayer>(true)) {  // the bodies of drivers are inactive
            Transform& prey = TargetTransformOf(*player);
            if (player->IsAlive() && !player->IsAway() && &prey != &transform &&
                (!nearest || distance(prey) < distance(*nearest)))
                nearest = &prey;
        }
        return Ref<Transform>(nearest);
    }
    const ViewController* view = ViewController::Instance();
    const LocalPlayer* player = LocalPlayer::Instance();
    const bool spared =
        !view || !view->currentTarget || view->currentTarget->Tag() == "Allies" || (player && player->IsAway());
    return spared ? Ref<Transform>() : view->currentTarget;
}

void EvilVehicleBrain::TurnEvil() {
    for (const auto& light : evilModeLights)
        if (light) light->SetActive(true);
    if (enterTrigger) enterTrigger->Disable();
    auto* car = GetComponent<Trundor::CarController>();
    if (!car) return;
    car->SetEnabled(true);
    car->CarControl = {};     // its computer driver lets go of the wheel
    car->SetMassToDefault();  // a parked car is heavier
}

// --- Planning and driving ---

void EvilVehicleBrain::Plan() {
    pathPoints = FindPath(transform.Position(), target->Position());
    if (pathPoints.empty()) return;
    currentPoint = pathPoints[pathPoints.size() > 1 ? 1 : 0];
    if (pathPoints.size() < 3) return;
    // The way is planned for walkers. A car has to take the bend wider, by half its width.
    const Vector3 outward = (currentPoint - pathPoints[0]).Normalized() + (currentPoint - pathPoints[2]).Normalized();
    const Vector3 wide = currentPoint + outward.Normalized() * (checkBoxSize / 2 + 0.5f);
    currentPoint = Navigation().Nearest(wide, 1).value_or(currentPoint);
}

std::vector<Vector3> EvilVehicleBrain::FindPath(Vector3 start, Vector3 end) {
    const auto from = Navigation().Nearest(start, 5);
    auto to = Navigation().Nearest(end, 5);
    if (!to)
        if (const auto ground = Physics().Raycast({end, Vector3::Down}, INFINITY, Layer::Mask(Layer::Default)))
            to = Navigation().Nearest(ground.point, 5);
    if (!from || !to) return {};
    const NavPath path = Navigation().FindPath(*from, *to);
    if (path.status == PathStatus::Invalid) return {};
    totalDistance = path.Length();
    return path.corners;
}

void EvilVehicleBrain::Hunt() {
    const Vector3 here = transform.Position(), prey = target->Position();
    const float toPoint = Vector3::Distance(here, currentPoint);
    Vector3 goal = toPoint > 5 ? (currentPoint + pathPoints.front()) / 2 : currentPoint;
    // Drives straight at a player in sight, unless that has just brought the car to a stop.
    const Vector3 up = Vector3::Up * size;
    const uint32_t obstacles = Layer::Mask(Layer::Default, Layer::GravyGunObject);
    const RaycastHit seen = Physics().Linecast(here + up, prey + up, obstacles, Triggers::Ignore);
    if (Time().Now() > detourEnd && (!seen || seen.collider->transform.IsChildOf(transform)))
        if (const auto place = Navigation().Nearest(prey, 5)) goal = *place;
    Steer(goal);
    ChooseGear();
    if (goal.y - pathPoints.back().y >= 3) return;  // the car cannot get up there
    const float toGoal = Vector3::Distance(here, goal);
    if (toGoal < 3 || toPoint < toGoal || Vector3::Distance(here, prey) < toGoal || toPoint > totalDistance) Plan();
}

void EvilVehicleBrain::Steer(Vector3 goal) {
    const Vector3 way = (goal - transform.Position()).WithY(0), ahead = transform.Forward().WithY(0);
    if (way.Length() < 0.1f) return;
    Vector3 spin = RB->AngularVelocity();
    if (!backGear)  // the car backs off straight from an obstacle
        spin.y = Vector3::SignedAngle(ahead, way, Vector3::Up) * DegreesToRadians * rotatingSpeed;
    // The body may lean with its wheels, but doesn't tip over. A car that lies on its side gets up again.
    constexpr float steepest = 25;  // degrees
    const float tilt = Vector3::Angle(transform.Up(), Vector3::Up);
    if (tilt > steepest) {
        const Vector3 across = Vector3::Cross(transform.Up(), Vector3::Up);
        const Vector3 axis = across.Length() > 0.01f ? across.Normalized() : transform.Forward();
        const float lift = (tilt - steepest) * DegreesToRadians * rotatingSpeed - Vector3::Dot(spin, axis);
        spin += axis * std::max(lift, 0.0f);
    }
    RB->SetAngularVelocity(spin);
}

void EvilVehicleBrain::ChooseGear() {
    const Vector3 velocity = transform.InverseTransformDirection(RB->Velocity());
    const float seconds = Time().Delta();
    if (velocity.z < -5) braking = true;
    if (velocity.Length() < 1) braking = false;
    if (backGear) {  // also ends while something behind the car holds it
        backGearWait -= 2 * seconds;
        backGear = backGearWait > 0;
    } else if (velocity.Length() < 1) {
        backGearWait += seconds;
        backGear = backGearWait >= waitToBackGear;
        if (backGear) detourEnd = Time().Now() + 8;
    } else {
        backGearWait = 0;
    }
}

// --- Collisions ---

void EvilVehicleBrain::KnockOver() {
    for (const float side : {1.0f, -1.0f}) {
        const Vector3 middle = transform.Position() + Vector3::Up * (checkBoxSize / 2) +
                               transform.Forward() * (side * distToCheckCollison);
        for (Collider* near : Physics().OverlapBox(middle, Vector3::One * (checkBoxSize / 2), transform.Rotation(),
                                                   Layer::Mask(Layer::GravyGunObject, Layer::Enemy))) {
            auto* thing = near->GetComponentInParent<InteractableGravyObject>();
            if (!thing || near->transform.IsChildOf(transform)) continue;
            const std::string& tag = thing->Tag();  // doors of vehicles have none of their own
            if (tag == "Buildings" || tag == "Vehicles" || tag == "Car" || tag == "Traps") continue;
            if (thing->combatActor && thing->combatActor->posses) continue;
            constexpr float lowestDeck = 0.5f;  // metres
            const Vector3 place = transform.InverseTransformPoint(thing->transform.Position());
            const bool isOfMap = thing->GetComponent<MapBarrier>();
            if ((tempBlock || isOfMap) && place.y > lowestDeck) continue;  // tanks carry loads up to their front
            // People who walk against a parked car push it away from them.
            if (Vector3::Dot(RB->Velocity(), thing->transform.Position() - transform.Position()) < 0) continue;
            if (std::ranges::count(struckThings, Ref<InteractableGravyObject>(thing))) continue;
            // A cart on a rope would knock over again and again whoever pulls it.
            if (std::ranges::count(thing->GetTiedObjects(), GetComponent<InteractableGravyObject>())) continue;
            const Vector3 force = (RB->Velocity() + Vector3::Up * 30) * collisionForce;
            struckThings.emplace_back(thing);
            if (thing->combatActor) thing->TakeStruckActor();
            if (!justStruck) StartRoutine(Rest(&EvilVehicleBrain::justStruck, 2));
            if (isOfMap) {  // crates and litter bins hop aside; they would stop small cars, or get stuck below
                const Vector3 hop = transform.TransformDirection({place.x < 0 ? -3.0f : 3.0f, 2, 0});
                if (Body* body = thing->GORigidbody.Get())
                    body->AddForce(Vector3::ClampLength((RB->Velocity() + hop) * body->Mass(), force.Length()),
                                   ForceMode::Impulse);
                continue;
            }
            if (thing->GORigidbody) thing->GORigidbody->SetKinematic(false);
            thing->SetRbGravity(true);  // a creature that has got up once has none, and would fly away
            thing->ActivatRagdoll();
            constexpr float fastest = 20;  // metres a second; a light thing would fly out of sight
            for (const Ref<Body>& body : {thing->GORigidbody, thing->rootRb})
                if (body) body->AddForce(Vector3::ClampLength(force, fastest * body->Mass()), ForceMode::Impulse);
        }
    }
}

Routine EvilVehicleBrain::Rest(bool EvilVehicleBrain::*flag, float seconds) {
    this->*flag = true;
    co_await Seconds(seconds);
    this->*flag = false;
    if (!justStruck) struckThings.clear();
}

void EvilVehicleBrain::StrikePlayer() {
    const auto* car = GetComponent<Trundor::CarController>();
    const float measured = RB->Velocity().Length(), speed = car ? std::abs(car->SeenSpeed(measured)) : measured;
    constexpr float margin = 0.3f;  // metres: the player would be pushed aside before touching the car
    const float half = checkBoxSize / 2;
    if (blockHit || speed < 1 || PauseManager::ProtectsPlayer()) return;
    const auto before = Physics().OverlapBox(transform.Position() + Vector3::Up * half + transform.Forward() * midpoint,
                                             {half + margin, half, distToCheckCollison + margin}, transform.Rotation(),
                                             Layer::Mask(Layer::Character, Layer::Local), Triggers::Ignore);
    if (std::ranges::none_of(before, [](const Collider* part) { return LocalPlayer::Is(*part); })) return;
    StartRoutine(Rest(&EvilVehicleBrain::blockHit, 3));
    LocalPlayer& player = *LocalPlayer::Instance();
    player.ApplyVelocity(Vector3::Up * (7 * speed));
    player.TakeHit({.amount = 5 * speed,
                    .cause = TarnwickOnline::DamageCause::Vehicle,
                    .from = "Car",
                    .by = *this,
                    .countedBy = Hit::Device::Victim});
}

}  // namespace game
