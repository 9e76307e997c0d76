#include "vehicles/control/UserInput.h"

#include "core/PointerLocation.h"
#include "engine/base/Clock.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/CarController.h"
#include "vehicles/ai/PositioningAIControl.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

static std::shared_ptr<InputActions> MakeActions(std::string_view path) {
    const auto text = Resources().Load<std::string>(path);
    return text ? InputActions::FromJson(*text) : nullptr;
}
std::shared_ptr<InputActions> MakeP1Input() { return MakeActions("input/P1Input"); }
std::shared_ptr<InputActions> MakeP2Input() { return MakeActions("input/P2Input"); }

bool UserInput::Initialize(VehicleController* vehicle) {
    InitializePlayer::Initialize(vehicle);
    PlayerInputActions = MakeP1Input();
    if (PlayerInputActions) {
        BindActions();
        PlayerInputActions->Enable();
    }
    if (!Car) return IsInitialized;
    CarLighting = Ref<Trundor::CarLighting>(Car->GetComponent<Trundor::CarLighting>());
    // A computer driver who knows his way keeps the wheel.
    if (!dynamic_cast<PositioningAIControl*>(Car->CarControl.Get())) Car->CarControl = Ref<ICarControl>(this);
    return IsInitialized;
}

void UserInput::BindActions() {
    AddAction("Acceleration", &UserInput::OnAcceleration, Always);
    AddAction("BrakeReverse", &UserInput::OnBrakeReverse, Always);
    AddAction("Steer", &UserInput::OnSteer, Always);
    AddAction("HandBrake", &UserInput::OnHandBrake, Held);
    AddAction("Boost", &UserInput::OnBoost, Held);
}

void UserInput::BindTheRest() {
    AddAction("Pitch", &UserInput::OnPitch, Always);
    AddAction("ViewDelta", &UserInput::OnViewDelta, Always);
    AddAction("NextGear", &UserInput::OnNextGear, Started);
    AddAction("PrevGear", &UserInput::OnPrevGear, Started);
    AddAction("Lights", &UserInput::OnLights, Started);
    AddAction("LeftTurnSignal", &UserInput::OnLeftTurnSignal, Started);
    AddAction("RightTurnSignal", &UserInput::OnRightTurnSignal, Started);
    AddAction("Alarm", &UserInput::OnAlarm, Started);
    AddAction("ResetCar", &UserInput::OnResetCar, Started);
    AddAction("ChangeView", &UserInput::OnChangeView, Started);
    AddAction("ConnectTrailer", &UserInput::OnConnectTrailer, Started);
}

void UserInput::AddAction(std::string_view name, Handler handler, Phases phases) {
    InputAction* action = PlayerInputActions->FindAction(name);
    if (!action) return;
    if (phases & 2) action->OnStarted.Add(*this, handler);
    if (phases == Always) action->OnPerformed.Add(*this, handler);
    if (phases & 4) action->OnCanceled.Add(*this, handler);
}

void UserInput::OnSetPause(bool paused) {
    if (PlayerInputActions) paused ? PlayerInputActions->Disable() : PlayerInputActions->Enable();
}

void UserInput::Update() {
    Horizontal = Math::MoveTowards(Horizontal, TargetHorizontal, HorizontalChangeSpeed * Time().Delta());
    FollowTouches();
}

// One finger that went down beside all controls turns the view, until it is lifted.
void UserInput::FollowTouches() {
    const auto isFree = [](const Touch& touch) { return !PointerLocation().IsPointerOverUI(touch.position); };
    int count = 0;
    const Touch *newest = nullptr, *other = nullptr;
    for (const Touch& touch : Input().Touches()) {
        if (!touch.IsDown()) continue;
        ++count;
        if (touch.phase == Touch::Phase::Began) newest = &touch;
        if (!other && touch.id != RotateTouch && isFree(touch)) other = &touch;
    }
    const bool held = RotateTouch >= 0 && Input().FindTouch(RotateTouch) && Input().FindTouch(RotateTouch)->IsDown();
    if (RotateTouch >= 0 && !held)
        RotateTouch = other ? other->id : -1;
    else if (RotateTouch < 0 && count > TouchCount && newest && isFree(*newest))
        RotateTouch = newest->id;
    TouchCount = count;
    ManualCameraRotation = RotateTouch >= 0 || Input().Held(Key::MouseLeft);
    if (RotateTouch >= 0) ViewDelta = Input().FindTouch(RotateTouch)->delta;
}

void UserInput::OnDestroy() {
    if (PlayerInputActions) PlayerInputActions->Disable();
}

// --- Actions ---

void UserInput::OnViewDelta(const ActionContext& context) {
    ViewDelta = context.value;
    ViewDeltaDevice = context.device;
}
void UserInput::OnResetCar(const ActionContext&) {
    const auto* car = dynamic_cast<const CarController*>(Vehicle.Get());
    if (Vehicle && !(car && car->isCharacter)) Vehicle->ResetVehicle();  // a saddle goes where its mount goes
}
void UserInput::OnConnectTrailer(const ActionContext&) {
    if (Car) Car->TryConnectDisconnectTrailer();
}
void UserInput::OnNextGear(const ActionContext&) {
    if (Car) Car->NextGear();
}
void UserInput::OnPrevGear(const ActionContext&) {
    if (Car) Car->PrevGear();
}
void UserInput::OnLights(const ActionContext&) {
    if (CarLighting) CarLighting->SwitchMainLights();
}
void UserInput::OnLeftTurnSignal(const ActionContext&) {
    if (CarLighting) CarLighting->SwitchTurns(TurnsStates::Left);
}
void UserInput::OnRightTurnSignal(const ActionContext&) {
    if (CarLighting) CarLighting->SwitchTurns(TurnsStates::Right);
}
void UserInput::OnAlarm(const ActionContext&) {
    if (CarLighting) CarLighting->SwitchTurns(TurnsStates::Alarm);
}

}  // namespace game::Trundor
