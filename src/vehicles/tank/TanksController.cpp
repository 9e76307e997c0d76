#include "vehicles/tank/TanksController.h"

#include <algorithm>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "engine/audio/AudioSource.h"
#include "online/session/Belongings.h"
#include "player/SeatOfPlayer.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/tank/GunsController.h"

namespace game {

using TarnwickOnline::VehicleSeats;

void TanksController::FindParts() {
    const auto find = [this]<class T>(Ref<T>& part) {
        if (!part) part = Ref<T>(GetComponent<T>());
    };
    find(carController);
    find(gunsController);
    find(turretController);
}

void TanksController::OnEnable() {
    FindParts();
    if (carController) carController->OnPlayerIn.Add(*this, &TanksController::OnPlayerIn);
}

void TanksController::OnDisable() {
    if (carController) carController->OnPlayerIn.RemoveAll(*this);
    SetLocalControlState(false);
    RunEngine(false);
}

bool TanksController::IsLocalControlledVehicle() const {
    if (!carController || !carController->playerIn) return false;
    if (!IsShared(gameObject)) return true;
    const auto* seat = carController->Seats ? carController->Seats->GetPlayerSeat(SeatOfPlayer::Id()) : nullptr;
    return seat && seat->Type == VehicleSeats::SeatType::Driver;
}

void TanksController::SetLocalControlState(bool on) {
    if (on != std::exchange(hearsFireButton, on))
        on ? (void)ShootButton::OnAction->Add(*this, &TanksController::Shoot) : ShootButton::OnAction->RemoveAll(*this);
    controlVehicle = on;
    if (gunsController) gunsController->gunsActive = on;
    if (!turretController) return;
    turretController->turretActive = on;
    const ViewController* view = ViewController::Instance();
    if (on && view && view->currentCamera) turretController->cam = view->currentCamera->transform;
}

// Starts or stops the engine's sound, on all devices of a room.
void TanksController::RunEngine(bool on) {
    if (!engineSound || engineSound->Enabled() == on) return;
    engineSound->SetEnabled(on);
    if (on) engineSound->Play();
}

void TanksController::OnPlayerIn(bool inside) {
    FindParts();
    SetLocalControlState(inside && IsLocalControlledVehicle());
}

void TanksController::Update() {
    FindParts();
    SetLocalControlState(IsLocalControlledVehicle());
    RunEngine(carController && carController->playerIn);
    Tank::Update();
}

// Reads keys or the stick on the screen; if these are not used, the pedals of a gamepad.
void TanksController::ReadInput() {
    const UserInputManager* input = UserInputManager::Instance();
    Vector2 move = input ? input->GetControlledMoveInput() : Vector2();
    const Trundor::ICarControl* pedals = carController ? carController->CarControl.Get() : nullptr;
    if (move == Vector2::Zero && pedals) move = {pedals->Horizontal, pedals->Acceleration - pedals->BrakeReverse};
    m_horizontalInput = move.x;
    m_verticalInput = move.y;
}

bool TanksController::IsDriven() const {
    if (!Tank::IsDriven() && !(carController && carController->IsTowed())) return false;
    if (const auto* thing = GetComponent<InteractableGravyObject>()) thing->DragTiedObjects();
    return true;
}

void TanksController::Shoot(FireButtonPressedState state) {
    if (state == FireButtonPressedState::Cancel || !controlVehicle || !gunsController) return;
    if (IsLocalControlledVehicle()) gunsController->Shoot();
}

// --- Broken tracks ---

MethodTable TanksDamageController::Methods() {
    return TrackBreaker::Methods().With({{"BreakTrack", &TanksDamageController::BreakTrack, Caller::Anybody}});
}

void TanksDamageController::Feel(const Hit& hit) {
    constexpr float strength = 25;  // hit points
    if (hit.amount < strength || !hit.CountsHere(gameObject) || !controller) return;
    const Vector3 place = transform.InverseTransformPoint(hit.blast ? hit.blast->center : hit.point);
    const bool left = place.x < 0;
    const TankKit::Track& track = left ? controller->leftTrack : controller->rightTrack;
    if (!track.enable || track.wheelsCollider.empty()) return;
    const Vector3 front = track.wheelsCollider.front()->transform.LocalPosition(),
                  back = track.wheelsCollider.back()->transform.LocalPosition();
    constexpr float near = 0.9f;  // metres
    if (std::abs(place.x - front.x) > near || place.y > front.y + near || place.y < -near) return;
    if (place.z > front.z + near || place.z < back.z - near) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&TanksDamageController::BreakTrack, this, {left});
}

void TanksDamageController::BreakTrack(bool left) {
    const auto& looks = left ? leftTrack : rightTrack;
    if (!looks || !looks->ActiveSelf()) return;
    const Vector3 place = transform.TransformPoint({left ? -1.9f : 1.9f, 0.1f, -0.4f});
    GameObject* torn = damage(left ? Tracks::leftTrack : Tracks::rightTrack, place, transform.Rotation(), 5000, place);
    if (torn) Wreckage::Leave(*torn, gameObject);
}

}  // namespace game
