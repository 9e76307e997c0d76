#include "actors/kinds/Drone.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/SimpleWeapon.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/TransferOwnershipManager.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "world/MapBarrier.h"

namespace game {

void Drone::Wake() {
    rb = GetComponent<Body>();
    igo = GetComponent<InteractableGravyObject>();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

// The attack has ended if the drone was hidden meanwhile, so it returns to the player and looks for enemies there.
void Drone::OnEnable() {
    currentState = FlyingStates::MoveToPoint;
    currentTarget = {};
}

void Drone::Start() {
    if (droneModelTransform) defaultModelPos = droneModelTransform->LocalPosition();
    farFromPlayer = Random().Range(7.0f, 10.0f);
    heightFromPlayer = Random().Range(3.0f, 7.0f);
    sideShift = Random().Range(4.0f, 8.0f) * (Random().Chance(0.5f) ? -1.0f : 1.0f);
}

// --- The place beside the player ---

// The view that the drone follows: the player's eyes, or the vehicle that the player is in.
static const Transform* PlayersView() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (player && player->Eyes() && player->TargetTransform().gameObject.ActiveInHierarchy())
        return &player->Eyes()->transform;
    const ViewController* view = ViewController::Instance();
    return view ? view->currentTarget.Get() : nullptr;
}

Vector3 Drone::PlayersViewPoint() const {
    const Transform* view = PlayersView();
    return view ? view->Position() + view->Forward() * farFromPlayer : transform.Position();
}

Vector3 Drone::GetPointNearPlayer() const {
    const Transform* eyes = PlayersView();
    const ViewController* view = ViewController::Instance();
    const Transform* player = view && view->currentTarget ? view->currentTarget.Get() : eyes;
    const Vector3 aside = player ? player->TransformVector({sideShift, 0, 0}) : Vector3::Zero;
    const Vector3 place = PlayersViewPoint() + Vector3::Up * heightFromPlayer + aside;
    // In a building with the player it stays on this side of the walls.
    const Vector3 start = eyes ? eyes->Position() + Vector3::Up * 0.3f : place;
    if (FindWall(transform.Position(), start)) return place;
    const RaycastHit wall = FindWall(start, place);
    return wall ? wall.point - (place - start).Normalized() * std::min(0.8f, wall.distance) : place;
}

// --- Flight ---

// The direction in which the player looks.
static Vector3 LookDirection() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    const ViewController* view = ViewController::Instance();
    const bool drives = !eyes || !eyes->gameObject.ActiveInHierarchy();
    if (drives && view && view->mainCamera) eyes = view->mainCamera.Get();
    return eyes ? eyes->transform.Forward() : PlayersView()->Forward();
}

// In a room, gives the control back to the player who called the drone, after another one has touched or released it.
void Drone::ReturnToCaller() {
    const NetworkView* view = ViewOf(gameObject);
    const Room* room = Realtime().CurrentRoom();
    Player* caller = view && room ? room->Find(view->Creator()) : nullptr;
    if (!caller || caller->IsMe() || !igo) return;
    const double now = Time().RealNow();
    if (igo->holded) returnsAt = now + 0.5;  // the other devices must hear first that the drone is free
    if (now < returnsAt || !TransferOwnershipManager::IsPlayerAvailableForOwnership(caller)) return;
    returnsAt = now + 1;  // the server will have answered by then
    igo->TransferOwnership(*caller);
}

void Drone::Update() {
    if (!rb) return;
    const bool follows = MovesHere(gameObject);
    if (follows) ReturnToCaller();
    if (!follows || !PlayersView()) {
        if (follows && !rb->IsKinematic()) rb->SetVelocity({});
        currentState = FlyingStates::MoveToPoint;
        currentTarget = {};
        return;
    }
    if (currentState == FlyingStates::OnPoint) {
        Hover();
        if (currentState == FlyingStates::OnPoint) return;
    }
    if (droneModelTransform)
        droneModelTransform->SetLocalPosition(Vector3::MoveTowards(droneModelTransform->LocalPosition(),
                                                                   defaultModelPos, moveSpeed * Time().RealDelta()));
    if (currentState == FlyingStates::MoveToPoint) {
        if (!igo || !igo->holded) Follow();
    } else if (!currentTarget) {
        currentState = FlyingStates::MoveToPoint;
    } else {
        TurnTo(currentTarget->transform.Position() - transform.Position());
    }
}

void Drone::TurnTo(Vector3 direction) {
    rb->SetAngularVelocity({});
    rb->TurnTo(
        Quaternion::Slerp(rb->Rotation(), Quaternion::LookRotation(direction), rotationSpeed * Time().RealDelta()));
}

void Drone::Hover() {
    if (droneModelTransform) {
        const Vector3 goal = defaultModelPos + Vector3::Up * (up ? floatingShift : 0);
        const Vector3 now =
            Vector3::MoveTowards(droneModelTransform->LocalPosition(), goal, floatingSpeed * Time().RealDelta());
        droneModelTransform->SetLocalPosition(now);
        if (now == goal) up = !up;
    }
    TurnTo(LookDirection());
    const Vector3 here = transform.Position();
    if (Vector3::Distance(here, PlayersViewPoint()) > 4 &&
        Vector3::Distance(here, GetPointNearPlayer()) > maxFollowingDist)
        currentState = FlyingStates::MoveToPoint;
}

void Drone::Follow() {
    const Vector3 way = GetPointNearPlayer() - transform.Position();
    const float distance = way.Length();
    rb->SetKinematic(false);
    rb->SetUsesGravity(false);
    TurnTo(way);
    rb->SetVelocity(distance > 1.5f ? transform.Forward() * moveSpeed : way * moveSpeed);
    if (distance > 0.5f) return;
    currentState = FlyingStates::OnPoint;
    rb->SetVelocity({});
    search.Stop();
    search = StartRoutine(LookForTargets());
}

// --- Attack ---

float Drone::Reach() const { return AngleAndRadiusHandler ? AngleAndRadiusHandler->attackRadius : 5; }

static Vector3 AimPoint(const CombatActorBase& foe) {
    return (foe.ropePoint ? *foe.ropePoint : foe.transform).Position();
}

bool Drone::Reaches(Vector3 place) const {
    return Vector3::Distance(transform.Position(), place) <= Reach() && !FindWall(Eyes(), place);
}

std::vector<CombatActorBase*> Drone::FindFoes() const {
    std::vector<CombatActorBase*> foes;
    for (const Collider* near : Physics().OverlapSphere(transform.Position(), Reach(), attackLayers)) {
        auto* actor = near->GetComponentInChildren<CombatActorBase>();
        if (!actor) actor = near->GetComponentInParent<CombatActorBase>();
        if (actor && !actor->dead && actor->isActive && !std::ranges::count(foes, actor) &&
            actor->targets.HuntsPlayers())
            foes.push_back(actor);
    }
    return foes;
}

Routine Drone::LookForTargets() {
    while (currentState == FlyingStates::OnPoint) {
        ++hunt;
        for (CombatActorBase* foe : FindFoes()) {
            if (!Reaches(AimPoint(*foe))) continue;
            currentTarget = foe;
            currentState = FlyingStates::Firing;
            StartRoutine(Attack());
        }
        co_await Seconds(0.2f);
    }
}

// Shoots at the enemy until it is dead or out of reach. Also ends when the next search begins, since that may have
// found another enemy already.
Routine Drone::Attack() {
    const int own = hunt;
    while (currentTarget && weapon) {
        const Vector3 aim = AimPoint(*currentTarget);
        CustomGameplayTools::InvokeActionForAllGameTypes(&SimpleWeapon::FireSync, weapon.Get(), {aim, weapon->_id},
                                                         Target::All);
        co_await Seconds(weapon->ratio);
        if (hunt != own) co_return;
        if (currentTarget && !currentTarget->dead && Reaches(aim)) continue;
        currentTarget = {};
        SetAfterAttackState();
    }
}

}  // namespace game
