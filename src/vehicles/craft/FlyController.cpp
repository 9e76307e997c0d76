#include "vehicles/craft/FlyController.h"

#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Ground.h"
#include "core/ShownName.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Text.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "scene/SimpleCameraController.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/SeatedPlayers.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "weapons/WeaponsController.h"

namespace game {

MethodTable FlyController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &FlyController::HearPlayerIn, Caller::Anybody},
                                      {"SetNamePlate", &FlyController::SetNamePlate, Caller::OwnerOrHost},
                                      {"Damage", &FlyController::Damage, Caller::Anybody}});
}

void FlyController::Wake() {
    igo = Ref<InteractableGravyObject>(GetComponent<InteractableGravyObject>());
    rb = igo && igo->rb ? igo->rb : Ref<Body>(GetComponent<Body>());
    Seats = Ref<TarnwickOnline::VehicleSeats>(GetComponent<TarnwickOnline::VehicleSeats>());
    PassengerActivator =
        Ref<Trundor::VehiclePassengerActivator>(GetComponentInChildren<Trundor::VehiclePassengerActivator>(true));
    namePlate = Ref<TarnwickOnline::bl_NamePlateDrawer>(GetComponent<TarnwickOnline::bl_NamePlateDrawer>());
    if (namePlate) namePlate->SetEnabled(false);
}

// --- Taking off and landing ---

bool FlyController::StandsOnGround() const {
    const Vector3 from = (modelPivot ? *modelPivot : transform).Position();
    return bool(FindGround({from, Vector3::Down}, groundCheckDist, &transform));
}

void FlyController::SwitchActive(bool on) {
    if (igo) {
        igo->SetEnabled(!on);
        if (on) igo->LevitationActive = false;  // otherwise the craft would rise again after landing
    }
    if (rb) {
        rb->SetUsesGravity(!on);
        rb->SetKinematic(false);
        rb->SetMaxAngularSpeed(on ? 40 : 7);
        rb->WakeUp();
    }
    RunEngine(on);
    if (playerModel) playerModel->SetActive(on);

    heading = held = rb ? rb->Rotation() : transform.Rotation();
    lifting = on && StandsOnGround() ? liftTime : 0;
    allowControls = on && lifting <= 0;
    FlyGameController* controls = FlyGameController::Instance();
    if (std::exchange(Active, on) == on || !controls) return;
    if (on) {
        controls->OnLook.Add(*this, &FlyController::Rotate);
        controls->OnMove.Add(*this, &FlyController::Move);
        controls->ShowShootButton(bool(weaponsController));
    } else {
        controls->OnLook.Remove(*this, &FlyController::Rotate);
        controls->OnMove.Remove(*this, &FlyController::Move);
    }
}

// Starts or stops the engine's sounds, on all devices of the room.
void FlyController::RunEngine(bool on) {
    for (const auto& sound : {regularSound, nitroSound}) {
        if (!sound) continue;
        sound->SetEnabled(on);
        if (on && !sound->IsPlaying()) sound->Play();
    }
    boosts = false;
    if (nitroSound) nitroSound->volume = 0;
    if (nitroFx && !on) nitroFx->SetActive(false);
}

// --- On board ---

std::vector<Ref<GameObject>> FlyController::Controls(const ViewController& view) const { return {view.flyView}; }

// The pilot sees the craft from behind, and so does a passenger unless the craft has a camera for him.
bool FlyController::Activate(SeatType seat) {
    const bool drives = seat == SeatType::Driver, rides = seat == SeatType::Passenger && PassengerActivator;
    if (drives) {  // the pilot may have got out while a passenger got in
        CustomGameplayTools::InvokeActionForAllGameTypes(&FlyController::HearPlayerIn, this, {true},
                                                         Target::All.LatestOnly());
        SwitchActive(true);
    }
    if (PassengerActivator) rides ? PassengerActivator->Activate() : PassengerActivator->Deactivate();
    if (rides) MyCamera = PassengerActivator->MyCamera;
    const ViewController* view = ViewController::Instance();
    if (SimpleCameraController* behind = view ? view->flyVehicleCameraController.Get() : nullptr) {
        behind->flyController = Ref<FlyController>(this);
        behind->UpdateCamPosInstantly(cameraPivot ? *cameraPivot : transform, transform, cameraOffset, {});
        behind->gameObject.SetActive(!MyCamera);
        if (!MyCamera) MyCamera = behind->camera;
    }
    auto* controls = FlyGameController::Instance();
    if (controls && controls->nitroButton) controls->nitroButton->SetActive(drives && isAbleToNitro);
    if (controls && !drives) controls->ShowShootButton(false);
    return true;
}

void FlyController::Deactivate() {
    MyCamera = {};
    if (PassengerActivator) PassengerActivator->Deactivate();
    const ViewController* view = ViewController::Instance();
    if (view && view->flyVehicleCameraController) view->flyVehicleCameraController->gameObject.SetActive(false);
    if (!Active) return;  // only a passenger got out: the craft flies on
    CustomGameplayTools::InvokeActionForAllGameTypes(&FlyController::HearPlayerIn, this, {false},
                                                     Target::All.LatestOnly());
    SwitchActive(false);
}

void FlyController::HearPlayerIn(bool inside, const CallInfo& info) {
    if (KnowsDriver(inside, info)) SetPlayerIn(inside);
}

// A craft comes down when its pilot has lost the connection.
void FlyController::SetPlayerIn(bool inside) {
    playerIn = inside;
    if (!Active) RunEngine(inside);
    if (!inside && !Active && DecidesFor(gameObject)) SwitchActive(false);
}

// --- In the air ---

// Turns the craft to where the pilot wants it. Nothing else turns it: what it touches can't keep it from its heading.
void FlyController::HoldHeading() {
    constexpr float shake = 1;  // degrees
    if (Quaternion::Angle(rb->Rotation(), held) > shake) rb->TurnTo(held);
    held = heading;
    float degrees = 0;
    Vector3 axis;
    (heading * rb->Rotation().Inverse()).ToAngleAxis(degrees, axis);
    rb->SetAngularVelocity(axis * (Math::DeltaAngle(0, degrees) * DegreesToRadians / Time().Delta()));
}

void FlyController::PhysicsStep() {
    if (!Active && playerIn && isAbleToNitro) BlendSounds(boosts);
    if (!Active || !rb) return;
    rb->SetUsesGravity(false);                    // the craft got its weight back when this device took it over
    if (lifting > 0 && DecidesFor(gameObject)) {  // in a room the craft must first belong to this device
        rb->SetVelocity(Vector3::Up * (liftHeight / liftTime));
        lifting -= Time().Delta();
        if (lifting <= 0) allowControls = true;
    }
    HoldHeading();
    if (!igo) return;
    igo->DragTiedObjects();
    if (IsShared(gameObject) && DecidesFor(gameObject)) igo->TakeWhatIsInTheWay();
}

// --- Flying ---

void FlyController::Move(Vector3 direction, bool nitro) {
    if (!allowControls || !rb) return;
    if (IsShared(gameObject) && playerIn && DecidesFor(gameObject)) rb->SetKinematic(false);
    nitro = nitro && isAbleToNitro;
    rb->SetVelocity(nitro ? transform.Forward() * nitroSpeed
                          : transform.TransformVector({direction.x, 0, direction.y}) * moveSpeed);
    boosts = nitro;
    if (isAbleToNitro) BlendSounds(nitro);
}

void FlyController::Stream(NetworkStream& stream) { stream.Sync(boosts); }

void FlyController::BlendSounds(bool nitro) {
    const float step = 10 * Time().Delta();
    if (nitroSound) nitroSound->volume = Math::MoveTowards(nitroSound->volume, nitro ? 1 : 0, step);
    if (regularSound)
        regularSound->volume = Math::MoveTowards(regularSound->volume, 1 - (nitroSound ? nitroSound->volume : 0), step);
    if (nitroFx && nitroFx->ActiveSelf() != nitro) nitroFx->SetActive(nitro);
}

void FlyController::Rotate(Vector3 direction) {
    if (!allowControls || (igo && (igo->rail || !igo->ropes.empty()))) return;
    if (direction == Vector3::Zero) return;
    const float roll = direction.z * rotationSpeed * Time().Delta();
    heading = (heading * Quaternion::Euler(-direction.y * lookRotationSpeed, direction.x * lookRotationSpeed, roll))
                  .Normalized();
}

// --- Every frame ---

void FlyController::Update() {
    if (namePlate && Seats) namePlate->ShowSeated(*Seats);
    if (IsShared(gameObject) && playerIn && !DecidesFor(gameObject) && rb) rb->SetKinematic(true);
    untilShot -= Time().Delta();
    const FlyGameController* controls = FlyGameController::Instance();
    if (!Active || !allowControls || untilShot > 0 || !controls || !controls->IsShooting()) return;
    Shoot();
    untilShot = 0.1f;
}

void FlyController::Shoot() {
    const FlyGameController* controls = FlyGameController::Instance();
    const ViewController* view = ViewController::Instance();
    if (!weaponsController || !controls || !view || !view->flyVehicleCameraController) return;
    weaponsController->gameObject.SetActive(true);
    if (!weaponsController->waitFire && controls->crosshair)
        weaponsController->Fire(view->flyVehicleCameraController->camera.Get(), &controls->crosshair->transform,
                                &transform);
}

void FlyController::SetRbKinematic(bool on) {
    if (rb) rb->SetKinematic(on);
}

void FlyController::SetNamePlate(const std::string& nickname) {
    if (namePlate) namePlate->SetName(ShownName(nickname, "Player"));
}

// --- Damage ---

void FlyController::TakeHit(const Hit& hit) {
    hit.Tell(*this, &FlyController::Damage, {hit.amount}, Target::All.Buffered());
}

// Negative damage heals.
void FlyController::Damage(float size, const CallInfo& info) {
    health = std::clamp(health - size, 0.0f, 100.0f);
    if (health <= 0 && !info.replayed) DestroyMe();
}

void FlyController::DestroyMe() {
    if (std::exchange(blockActivateCharacterOnDestroy, true)) return;
    const bool inRoom = IsShared(gameObject), decides = DecidesFor(gameObject);
    if (inRoom && decides && Seats) KillSeated(*this, *Seats);
    if (!inRoom && playerIn) {
        if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
        if (auto* player = CharacterHealth::Instance()) player->TakeDamage(1000);
    }
    if (explosion) explosion->gameObject.SetActive(true);
    if (inRoom && decides) Remove(gameObject);
}

void FlyController::OnDestroy() {
    FlyGameController* controls = FlyGameController::Instance();
    if (Active && controls) controls->nitro = false;
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->vehicle == this) view->ActivateCharacter(false);
}

}  // namespace game
