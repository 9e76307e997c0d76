#include "vehicles/CarController.h"

#include <algorithm>

#include "core/CustomGameplayTools.h"
#include "engine/physics/Body.h"
#include "engine/render/MeshRenderer.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

MethodTable Trundor::VehicleController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &VehicleController::SetPlayerIn, Caller::Anybody}});
}

// All copies are damaged alike.
static void TellDamage(Component& vehicle, const Hit& hit) {
    if (hit.IsDecidedHere()) CustomGameplayTools::InvokeActionForAllGameTypes("Damage", &vehicle, {hit.amount});
}

void Trundor::VehicleController::TakeHit(const Hit& hit) {
    // Shots do no harm to a weapon that stands still, and a blast hurts the actor who is ridden, not his saddle.
    if (hit.blast ? !isCharacter : !IsWeapon) TellDamage(*this, hit);
}

void FlyController::TakeHit(const Hit& hit) { TellDamage(*this, hit); }

void Trundor::VehicleController::Wake() {
    if (const Body* body = GetComponent<Body>()) defaultMass = body->Mass();
}

void Trundor::VehicleController::UpdateSize() {
    const auto looks = GetComponentsInChildren<MeshRenderer>();
    if (looks.empty()) return;
    Bounds = looks.front()->GetBounds();
    for (const MeshRenderer* part : looks) Bounds.Encapsulate(part->GetBounds());
    Size = std::max({Bounds.Size().x, Bounds.Size().y, Bounds.Size().z});
    Bounds.center = transform.InverseTransformPoint(Bounds.center);
}

void Trundor::VehicleController::SetPlayerIn(bool inside) {
    playerIn = inside;
    if (inside) SetMass(defaultMass);
}

void Trundor::VehicleController::SetMassToDouble() { SetMass(2 * defaultMass); }

void Trundor::VehicleController::SetMass(float kilograms) {
    if (Body* body = isCharacter ? nullptr : GetComponent<Body>()) body->SetMass(kilograms);
}

bool Trundor::VehicleController::IsPublicTransport() const {
    const auto doors = GetComponentsInChildren<CarEnterTrigger>(true);
    return std::ranges::any_of(doors, &CarEnterTrigger::isPublicTransport);
}

// When the whole scene goes there is nowhere to go.
static void ThrowOut(const auto& vehicle, auto ViewController::*driven) {
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->*driven == &vehicle) view->ActivateCharacter(false);
}

void Trundor::CarController::OnDestroy() { ThrowOut(*this, &ViewController::activeCarController); }
void FlyController::OnDestroy() { ThrowOut(*this, &ViewController::activeFlyContoller); }

MethodTable FlyController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &FlyController::SetPlayerIn, Caller::Anybody}});
}

}  // namespace game
