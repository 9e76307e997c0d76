#include "actors/kinds/Drone.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/SimpleWeapon.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

void Drone::Wake() {
    rb = GetComponent<Body>();
    igo = GetComponent<InteractableGravyObject>();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

void Drone::Start() {
    if (droneModelTransform) defaultModelPos = droneModelTransform->LocalPosition();
    farFromPlayer = Random().Range(7.0f, 10.0f);
    heightFromPlayer = Random().Range(3.0f, 7.0f);
    sideShift = Random().Range(4.0f, 8.0f) * (Random().Chance(0.5f) ? -1.0f : 1.0f);
}

// --- Its place ---

// What the player looks out of, and what moves him: himself or a vehicle.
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
    const ViewController* view = ViewController::Instance();
    const Transform* player = view && view->currentTarget ? view->currentTarget.Get() : PlayersView();
    const Vector3 aside = player ? player->TransformVector({sideShift, 0, 0}) : Vector3::Zero;
    return PlayersViewPoint() + Vector3::Up * heightFromPlayer + aside;
}

// --- Flight ---

void Drone::Update() {
    if (!rb || !PlayersView()) return;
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
    transform.SetRotation(Quaternion::Slerp(transform.Rotation(), Quaternion::LookRotation(direction),
                                            rotationSpeed * Time().RealDelta()));
}

void Drone::Hover() {
    if (droneModelTransform) {
        const Vector3 goal = defaultModelPos + Vector3::Up * (up ? floatingShift : 0);
        const Vector3 now =
            Vector3::MoveTowards(droneModelTransform->LocalPosition(), goal, floatingSpeed * Time().RealDelta());
        droneModelTransform->SetLocalPosition(now);
        if (now == goal) up = !up;
    }
    TurnTo(PlayersView()->Forward());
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
    StartRoutine(LookForTargets());
}

// --- Attack ---

std::vector<CombatActorBase*> Drone::FindFoes() const {
    std::vector<CombatActorBase*> foes;
    const float reach = AngleAndRadiusHandler ? AngleAndRadiusHandler->attackRadius : 5;
    for (const Collider* near : Physics().OverlapSphere(transform.Position(), reach, attackLayers)) {
        if (near->transform.IsChildOf(transform)) continue;
        auto* actor = near->GetComponentInChildren<CombatActorBase>();
        if (!actor) actor = near->GetComponentInParent<CombatActorBase>();
        if (actor && !actor->dead && actor->isActive && !std::ranges::count(foes, actor) &&
            std::ranges::count(actor->enemyTypes.enemyTypes, TypeOfActor::Player))
            foes.push_back(actor);
    }
    return foes;
}

Routine Drone::LookForTargets() {
    while (currentState == FlyingStates::OnPoint) {
        for (CombatActorBase* foe : FindFoes()) {
            currentTarget = foe;
            currentState = FlyingStates::Firing;
            StartRoutine(Attack());
        }
        co_await Seconds(0.2f);
    }
}

Routine Drone::Attack() {
    while (currentTarget && weapon) {
        const Transform& body = currentTarget->ropePoint ? *currentTarget->ropePoint : currentTarget->transform;
        const Vector3 aim = body.Position();
        weapon->Fire(aim);
        co_await Seconds(weapon->ratio);
        const float reach = AngleAndRadiusHandler ? AngleAndRadiusHandler->attackRadius : 5;
        if (currentTarget && !currentTarget->dead && Vector3::Distance(transform.Position(), aim) <= reach &&
            !Physics().Linecast(transform.Position(), aim, Layer::Mask(Layer::Default)))
            continue;
        currentTarget = {};
        SetAfterAttackState();
    }
}

}  // namespace game
