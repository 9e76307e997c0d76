#include "vehicles/CarController.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/EvilVehicleBrain.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Renderer.h"
#include "online/vehicles/Car_Turret.h"
#include "player/CharacterHealth.h"
#include "player/RespawnButton.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/ai/PositioningAIControl.h"
#include "vehicles/effects/VehicleSFX.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

MethodTable CarController::Methods() {
    return NetworkedVehicle<Car>::Methods().With({{"SetPlayerIn", &CarController::HearPlayerIn, Caller::Anybody},
                                                  {"SetNamePlate", &CarController::SetNamePlate, Caller::OwnerOrHost},
                                                  {"Damage", &CarController::Damage, Caller::Anybody},
                                                  FireMethod<CarController>()});
}

void CarController::Wake() {
    combatActor = GetComponentInParent<CombatActorBase>(true);
    sounds = Ref<VehicleSFX>(GetComponentInChildren<VehicleSFX>());
    if (sounds) sounds->PlayerIn = sounds->IsMoving = false;
    NetworkedVehicle<Car>::Wake();
    if (RB && !combatActor) defaultMass = RB->Mass();
    SetMassToDouble();

    const auto find = [this]<class T>(Ref<T>& part) {
        if (!part) part = Ref<T>(GetComponentInChildren<T>(true));
    };
    if (!Seats) Seats = Ref<TarnwickOnline::VehicleSeats>(GetComponent<TarnwickOnline::VehicleSeats>());
    if (auto* brain = GetComponent<EvilVehicleBrain>(); brain && !brain->tempBlock) evilVehicleBrain = brain;
    find(Turret);
    find(PassengerActivator);
    WakeNamePlate();
    ShowHealth();
}

void CarController::OnEnable() {
    RespawnButton::OnRespawned->Add(*this, &CarController::OnPlayerRespawned);
    RespawnButton::OnRespawnedWithBazooka->Add(*this, &CarController::OnPlayerRespawned);
}

void CarController::OnDisable() {
    RespawnButton::OnRespawned->RemoveAll(*this);
    RespawnButton::OnRespawnedWithBazooka->RemoveAll(*this);
}

void CarController::OnPlayerRespawned() {
    if (auto* gunner = IsWeapon ? GetComponent<CharacterHealth>() : nullptr) gunner->Revive();
}

void CarController::PhysicsStep() {
    if (IsWeapon) return;
    // A car with a brain of its own rests until somebody drives it or wakes the brain.
    const bool isLeft = !playerIn && !(evilVehicleBrain && evilVehicleBrain->evilMode);
    const bool rests = evilVehicleBrain && isLeft && !CarControl;
    rests ? VehicleController::PhysicsStep() : NetworkedVehicle<Car>::PhysicsStep();
    if (!IsSimulatedHere())
        FollowDriver();
    else if (const auto* thing = GetComponent<InteractableGravyObject>();
             thing && (CarControl || !isLeft) && CurrentAcceleration != 0)
        thing->DragTiedObjects();
    if (sounds && RB) sounds->IsMoving = CurrentSpeed > 1;
    if (rests || (isLeft && (BlockControl || !CarControl) && !combatActor)) Rest();  // nobody drives it
}

// Sets engine speed and steering on devices that don't simulate the car, so that it sounds and looks driven there too.
void CarController::FollowDriver() {
    // Metres a second; part of the remaining way that the steering turns in a second.
    constexpr float fast = 30, glide = 12;
    EngineRPM = Math::Lerp(MinRPM(), Engine.RPMToNextGear, std::abs(SeenSpeed(0)) / fast);
    CurrentSteerAngle = Math::Lerp(CurrentSteerAngle, ownersSteerAngle, Math::Clamp01(glide * Time().Delta()));
    CurrentSpeed = std::abs(SeenSpeed(0));
    UpdateTurbo();
    TurnSteerWheel();
}

void CarController::ReleasePedals() {
    CurrentAcceleration = CurrentBrake = EngineLoad = CurrentTurbo = 0;
    InBoost = false;
    SetCurrentGear(0);
}

// The stream packs the slip of up to 7 wheels into one number, with 4 bits for each, and into another one which of them
// have come off.
static constexpr int slipBits = 4, finestSlip = (1 << slipBits) - 1, wheelsTold = 7;

void CarController::Stream(NetworkStream& stream) {
    if (isCharacter || IsWeapon) return;
    float steering = CurrentSteerAngle, brake = CurrentBrake, throttle = CurrentAcceleration, load = EngineLoad;
    int gear = CurrentGear(), slips = 0, lost = 0;
    for (size_t i = 0; i < Wheels.size() && i < wheelsTold; ++i) {
        if (!Wheels[i]) continue;
        slips |= int(Math::Clamp01(Wheels[i]->SlipNormalized) * finestSlip) << (slipBits * i);
        lost |= int(Wheels[i]->IsDead()) << i;
    }
    stream.Sync(steering);
    stream.Sync(brake);
    stream.Sync(throttle);
    stream.Sync(load);
    stream.Sync(gear);
    stream.Sync(slips);
    stream.Sync(InBoost);
    float engine = EngineHealth();
    stream.Sync(engine);
    if (stream.IsWriting()) return stream.Write(lost);
    lost = stream.ReadOr(0);
    ownersSteerAngle = std::clamp(steering, -Steer.MaxSteerAngle, Steer.MaxSteerAngle);
    CurrentBrake = Math::Clamp01(brake);
    if (EngineDamageableObject) EngineDamageableObject->SetHealthPercent(Math::Clamp01(engine));
    CurrentAcceleration = Math::Clamp01(throttle);
    EngineLoad = Math::Clamp01(load);
    SetCurrentGear(std::clamp(gear, -1, GearCount()));
    for (size_t i = 0; i < Wheels.size() && i < wheelsTold; ++i) {
        if (!Wheels[i]) continue;
        Wheels[i]->OwnersSlip = float(slips >> (slipBits * i) & finestSlip) / finestSlip;
        if ((lost >> i & 1) && Wheels[i]->WheelCollider) Wheels[i]->Kill();
    }
}

// Puts the brakes on in a car that nobody drives, as firmly as its hill needs it. On level ground the car rolls out,
// and gives way to whoever pushes, blows or pulls it.
void CarController::Rest() {
    if (!RB || RB->IsSleeping() || !IsSimulatedHere()) return;
    const auto* thing = GetComponent<InteractableGravyObject>();
    const bool isPulled = (thing && thing->holded) || IsTowed();
    const float weight = RB->Mass() * Physics().Gravity().Length() / float(Wheels.size());
    constexpr float level = 0.2f;                            // part of its weight that the brakes hold on level ground
    const float hill = 2 * std::abs(transform.Forward().y);  // twice as much as pulls it down
    for (const auto& wheel : Wheels) {
        if (!wheel) continue;
        const Collider* ground = wheel->GetHit().collider.Get();
        const Body* carrier = ground ? ground->GetBody() : nullptr;
        // A truck may speed up as fast as it can with the car on its back.
        const float holds = carrier && carrier->Velocity() != Vector3() ? 1 : level + hill;
        wheel->WheelCollider->brakeTorque = isPulled ? 0 : holds * weight * wheel->Radius();
    }
}

float CarController::SeenSpeed(float measured) const {
    const auto* copy = IsSimulatedHere() ? nullptr : GetComponent<VehicleRemoteTransformInterpolator>();
    return copy ? Vector3::Dot(copy->ShownVelocity(), transform.Forward()) : measured;
}

void CarController::Update() {
    if (!IsWeapon) ShowNamePlate();
}

void CarController::OnDestroy() {
    // Puts the player back on his feet, except when the whole scene is unloaded.
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->vehicle == this) view->ActivateCharacter(false);
}

void CarController::UpdateSize() {
    const auto* actor = isCharacter ? GetComponentInParent<CombatActorBase>(true) : nullptr;
    if (!actor || _useCustomSize) return NetworkedVehicle<Car>::UpdateSize();
    bool first = true;
    for (const Ref<Renderer>& part : actor->looks.renderers) {
        if (!part) continue;
        if (std::exchange(first, false)) Bounds = part->GetBounds();
        Bounds.Encapsulate(part->GetBounds());
    }
    if (first) return;
    Size = std::max({Bounds.Size().x, Bounds.Size().y, Bounds.Size().z});
    Bounds.center = transform.InverseTransformPoint(Bounds.center);
}

bool CarController::Skids(const Wheel& wheel) const { return playerIn && NetworkedVehicle<Car>::Skids(wheel); }

// False in modes without roles: there the player must be able to clear the vehicle away.
bool CarController::IsPublicTransport() const {
    if (!ModeRules::Current().HasRoles()) return false;
    const auto doors = GetComponentsInChildren<CarEnterTrigger>(true);
    return std::ranges::any_of(doors, &CarEnterTrigger::isPublicTransport);
}

// --- The player in it ---

void CarController::HearPlayerIn(bool inside, const CallInfo& info) {
    if (KnowsDriver(inside, info)) SetPlayerIn(inside);
}

void CarController::SetPlayerIn(bool inside) {
    SetMassToDefault();
    playerIn = inside;
    // Each stop of a driver would change the navigation mesh.
    NavObstacle::SwitchAll(gameObject, !inside && !HasComputerDriver());
    if (!inside) ReleasePedals();
    OnPlayerIn(inside);
    if (sounds) sounds->PlayerIn = inside;
}

void CarController::SetMassToDouble() {
    if (RB && defaultMass > 0) RB->SetMass(2 * defaultMass);
}
void CarController::SetMassToDefault() {
    if (RB && defaultMass > 0) RB->SetMass(defaultMass);
}

// --- Who drives ---

bool CarController::HasComputerDriver() const { return dynamic_cast<const PositioningAIControl*>(CarControl.Get()); }

bool CarController::IsTowed() const {
    const auto* thing = GetComponent<InteractableGravyObject>();
    return thing && std::ranges::any_of(thing->GetTiedObjects(), [](const InteractableGravyObject* other) {
               const auto* vehicle = other->GetComponent<IVehicle>();
               const auto* car = other->MyCarController.Get();
               return (vehicle && vehicle->playerIn) || (car && car->CurrentAcceleration != 0);
           });
}

Car::Pedals CarController::ReadPedals() {
    if (evilVehicleBrain && evilVehicleBrain->evilMode) {
        SetCurrentGear(evilVehicleBrain->backGear ? -1 : 1);
        return {evilVehicleBrain->HasPrey() ? 1.0f : 0.0f, evilVehicleBrain->braking ? 1.0f : 0.0f};
    }
    // A towed car rolls along even if its own controls are locked.
    if (!CarControl || (BlockControl && !IsTowed())) return {};
    Pedals pressed{CarControl->Acceleration, CarControl->BrakeReverse};
    if (CurrentGear() < 0) std::swap(pressed.throttle, pressed.brake);
    return pressed;
}

}  // namespace game::Trundor
