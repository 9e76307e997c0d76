#include "actors/EvilVehicleBrain.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/ModeRules.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Character.h"
#include "weapons/Movement.h"

namespace game {

using Ombrevo::Kestrune::Character;

void EvilVehicleBrain::Start() {
    RB = GetComponent<Body>();
    if (const auto* car = GetComponent<Trundor::CarController>()) size = car->Size;
    enterTrigger = GetComponentInChildren<CarEnterTrigger>(true);
}

void EvilVehicleBrain::Update() {
    if (!RB || ModeRules::Current().FightsInTeams()) return;
    if (evilMode) {
        const ViewController* view = ViewController::Instance();
        target = view ? view->currentTarget : Ref<Transform>();
        const auto player = Character::Instance();
        if (!target || target->Tag() == "Allies" || (player && player->freeCamMode)) {
            braking = true;
            return;
        }
        if (!std::exchange(oneTime, true)) TurnEvil();
        StrikePlayer();
        if (pathPoints.empty())
            Plan();
        else
            Hunt();
    }
    if (RB->Velocity().Length() > 2) KnockOver();
}

void EvilVehicleBrain::TurnEvil() {
    for (const auto& light : evilModeLights)
        if (light) light->SetActive(true);
    if (enterTrigger) enterTrigger->Disable();
    if (auto* car = GetComponent<Trundor::CarController>()) car->SetEnabled(true);
}

// --- The way ---

void EvilVehicleBrain::Plan() {
    pathPoints = FindPath(transform.Position(), target->Position());
    if (!pathPoints.empty()) currentPoint = pathPoints[pathPoints.size() > 1 ? 1 : 0];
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
    // It charges straight at whom it sees.
    const Vector3 up = Vector3::Up * size;
    const uint32_t obstacles = Layer::Mask(Layer::Default, Layer::GravyGunObject);
    const RaycastHit seen = Physics().Linecast(here + up, prey + up, obstacles, Triggers::Ignore);
    if (!seen || seen.collider->transform.IsChildOf(transform))
        if (const auto place = Navigation().Nearest(prey, 5)) goal = *place;
    Steer(goal);
    ChooseGear();
    if (goal.y - pathPoints.back().y >= 3) return;  // up there it cannot follow
    const float toGoal = Vector3::Distance(here, goal);
    if (toGoal < 3 || toPoint < toGoal || Vector3::Distance(here, prey) < toGoal || toPoint > totalDistance) Plan();
}

void EvilVehicleBrain::Steer(Vector3 goal) {
    const Vector3 way = (goal - transform.Position()).WithY(0), ahead = transform.Forward().WithY(0);
    if (way.Length() < 0.1f) return;
    const float turn = Vector3::SignedAngle(ahead, way, Vector3::Up) * DegreesToRadians * rotatingSpeed;
    RB->SetAngularVelocity(RB->AngularVelocity().WithY(turn));
}

void EvilVehicleBrain::ChooseGear() {
    const Vector3 velocity = transform.InverseTransformDirection(RB->Velocity());
    const float seconds = Time().Delta();
    if (velocity.z < -5) braking = true;
    if (velocity.Length() < 1) {
        braking = false;
        if (backGear) return;
        backGearWait += seconds;
        backGear = backGearWait >= waitToBackGear;
    } else if (backGear) {
        backGearWait -= 2 * seconds;
        backGear = backGearWait > 0;
    } else {
        backGearWait = 0;
        braking = false;
    }
}

// --- What it meets ---

void EvilVehicleBrain::KnockOver() {
    for (const float side : {1.0f, -1.0f}) {
        const Vector3 middle = transform.Position() + Vector3::Up * (checkBoxSize / 2) +
                               transform.Forward() * (side * distToCheckCollison);
        for (Collider* near : Physics().OverlapBox(middle, Vector3::One * (checkBoxSize / 2), transform.Rotation(),
                                                   Layer::Mask(Layer::GravyGunObject, Layer::Enemy))) {
            const std::string& tag = near->Tag();
            if (near->transform.IsChildOf(transform) || tag == "Buildings" || tag == "Vehicles" || tag == "Car" ||
                tag == "Traps" || std::ranges::count(workedColliders, Ref<Collider>(near)))
                continue;
            auto* thing = near->GetComponentInParent<InteractableGravyObject>();
            if (!thing || (thing->combatActor && thing->combatActor->posses)) continue;
            const Vector3 force = (RB->Velocity() + Vector3::Up * 30) * collisionForce;
            workedColliders.emplace_back(near);
            if (!justStruck) StartRoutine(Rest(&EvilVehicleBrain::justStruck, 2));
            if (thing->GORigidbody) thing->GORigidbody->SetKinematic(false);
            thing->ActivatRagdoll();
            thing->AddForceToRigidbody(force, ForceMode::Impulse);
            if (thing->rootRb) thing->rootRb->AddForce(force, ForceMode::Impulse);
        }
    }
}

Routine EvilVehicleBrain::Rest(bool EvilVehicleBrain::*flag, float seconds) {
    this->*flag = true;
    co_await Seconds(seconds);
    this->*flag = false;
    if (!justStruck) workedColliders.clear();
}

void EvilVehicleBrain::StrikePlayer() {
    const float speed = RB->Velocity().Length();
    const Vector3 front =
        transform.Position() + Vector3::Up * (checkBoxSize / 2) + transform.Forward() * distToCheckCollison;
    if (blockHit || speed < 1 ||
        Physics()
            .OverlapBox(front, Vector3::One * (checkBoxSize / 2), transform.Rotation(), Layer::Mask(Layer::Character),
                        Triggers::Ignore, 1)
            .empty())
        return;
    StartRoutine(Rest(&EvilVehicleBrain::blockHit, 3));
    const auto player = Character::Instance();
    if (!player) return;
    if (player->movement) player->movement->ApplyVelocity(Vector3::Up * std::min(7 * speed, 25.0f));
    if (player->characterHealth) player->characterHealth->TakeDamage(5 * speed, &gameObject);
}

}  // namespace game
