#include "online/vehicles/Car_Turret.h"

#include <algorithm>

#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/GlobalSettings.h"
#include "core/LoggerHelper.h"
#include "core/UsualFrame.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetPlayer.h"
#include "player/LookJoystick.h"
#include "player/SeatOfPlayer.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/GameController.h"
#include "weapons/Pool.h"
#include "weapons/WeaponsController.h"

namespace game {

using TarnwickOnline::VehicleSeats;

MethodTable Car_Turret::Methods() {
    return Component::Methods().With({{"FireTurretSync", &Car_Turret::FireTurretSync, Caller::Anybody},
                                      {"SyncRotateGun", &Car_Turret::SyncRotateGun, Caller::Anybody},
                                      {"DeactivateCarTurret", &Car_Turret::OnSeatFreed, Caller::Anybody}});
}

void Car_Turret::Wake() {
    if (!MyCamera) MyCamera = Ref<Camera>(GetComponentInChildren<Camera>(true));
    _myCar = Ref<Trundor::CarController>(GetComponentInParent<Trundor::CarController>(true));
    _weapon = Ref<WeaponsController>(GetComponentInChildren<WeaponsController>(true));
    if (_gunRoot) _startRotation = _gunRoot->LocalRotation();
    ViewController::OnOutFromCar->Add(*this, &Car_Turret::Leave);
}

const Transform* Car_Turret::OwnCar() const { return _myCar ? &_myCar->transform : nullptr; }

Transform* Car_Turret::Crosshair() const {
    const ViewController* view = ViewController::Instance();
    return view && view->tankCrosshair ? &view->tankCrosshair->GetTransform() : nullptr;
}

// --- The gunner ---

void Car_Turret::SitDown(int playerId) {
    Active = true;
    ResetRotation();
    if (MyCamera) MyCamera->gameObject.SetActive(true);
    const auto* seat = _myCar && !_myCar->IsWeapon && _myCar->Seats ? _myCar->Seats->GetPlayerSeat(playerId) : nullptr;
    // The gunner's camera would look into the head of this figure.
    if (seat && seat->View) seat->View->SetActive(false);
}

void Car_Turret::ResetRotation() {
    _xRotation = _yRotation = 0;
    if (_gunRoot) _gunRoot->SetLocalRotation(_startRotation);
}

void Car_Turret::StandUp() {
    Active = false;
    if (MyCamera) MyCamera->gameObject.SetActive(false);
}

void Car_Turret::Activate(int playerId) {
    SitDown(playerId);
    if (!GameStatus::IsOnline()) return;
    targetRealtimeView = Ref<NetworkView>(Realtime().FindView(playerId));
    StopRoutine(syncGunRotRoutine);
    syncGunRotRoutine = StartRoutine(SendRotation());
}

void Car_Turret::DeactivateCarTurret(int playerId) {
    LoggerHelper::Log("Deactivate_Turret");
    if (playerId != SeatOfPlayer::Id()) return;
    StandUp();
    targetRealtimeView = {};
    StopRoutine(syncGunRotRoutine);
}

// Ends the player's work at the gun, unless he still has a seat in the vehicle.
void Car_Turret::OnSeatFreed(int playerId) {
    if (!_myCar || !_myCar->Seats || !_myCar->Seats->GetPlayerSeat(playerId)) DeactivateCarTurret(playerId);
}

void Car_Turret::Leave(bool out) {
    if (out && Active) DeactivateCarTurret(SeatOfPlayer::Id());
}

void Car_Turret::Update() {
    if (!Active) return;
    if (targetRealtimeView && targetRealtimeView->IsMine()) RotateGun();
    const auto* controls = Trundor::GameController::Instance();
    if (controls && controls->tankShootButton && controls->tankShootButton->IsPressed()) Shoot();
}

void Car_Turret::RotateGun() {
    const Vector2 turn = LookJoystick::DeltaPos() * (_rotationSpeed * GlobalSettings::LookSensitivity() * UsualFrame);
    _xRotation = std::clamp(_xRotation - turn.y, _xRotationLimit.x, _xRotationLimit.y);
    _yRotation = std::clamp(_yRotation + turn.x, _yRotationLimit.x, _yRotationLimit.y);
    if (_gunRoot) _gunRoot->SetLocalRotation(Quaternion::Euler({_verticalRoot ? 0 : _xRotation, _yRotation, 0}));
    if (_verticalRoot) _verticalRoot->SetLocalRotation(Quaternion::Euler({_xRotation, 0, 0}));
}

void Car_Turret::Shoot() {
    if (!_weapon || _weapon->waitFire) return;
    const int weapon = _weapon->GetNextWeaponIndex();
    Vector3 target;
    if (!_weapon->TryGetFireTarget(MyCamera.Get(), Crosshair(), OwnCar(), weapon, target)) return;
    if (!GameStatus::IsOnline()) return _weapon->FireAtTarget(target, weapon);
    _weapon->BeginFireCooldown();
    CustomGameplayTools::InvokeActionForAllGameTypes(&Car_Turret::FireTurretSync, this, {target, weapon},
                                                     Target::All.ViaServer());
}

// --- The others in the room ---

// Whether the call comes from the player at the gun.
bool Car_Turret::IsFromGunner(const CallInfo& info) const {
    if (!_myCar || !_myCar->Seats) return true;
    const auto* seat = _myCar->Seats->SeatOf(info.sender);
    return seat && seat->Type == VehicleSeats::SeatType::Rifleman;
}

void Car_Turret::FireTurretSync(Vector3 target, int weaponIndex, const CallInfo& info) {
    if (!_weapon || !IsFromGunner(info)) return;
    for (Pool* shots : _weapon->GetComponentsInChildren<Pool>(true)) shots->gunner = NetPlayer::Of(info.sender);
    _weapon->FireAtTarget(target, weaponIndex);
}

Routine Car_Turret::SendRotation() {
    const auto turned = [](const Ref<Transform>& part) { return part ? part->LocalRotation() : Quaternion(); };
    while (true) {
        co_await Seconds(0.5f);
        CustomGameplayTools::InvokeActionForAllGameTypes(&Car_Turret::SyncRotateGun, this,
                                                         {turned(_gunRoot), turned(_verticalRoot)}, Target::All);
    }
}

void Car_Turret::SyncRotateGun(Quaternion gunRootRot, Quaternion verticalRootRot, const CallInfo& info) {
    if ((targetRealtimeView && targetRealtimeView->IsMine()) || !IsFromGunner(info)) return;
    if (_gunRoot) Tweens::RotateLocal(*_gunRoot, gunRootRot, 0.5f).Ease(Ease::Linear);
    if (_verticalRoot) Tweens::RotateLocal(*_verticalRoot, verticalRootRot, 0.5f).Ease(Ease::Linear);
}

}  // namespace game
