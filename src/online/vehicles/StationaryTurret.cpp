#include "online/vehicles/StationaryTurret.h"

#include "core/LoggerHelper.h"
#include "player/GamePlayStatsTracker.h"
#include "player/ShootButton.h"
#include "vehicles/CarController.h"
#include "vehicles/GameController.h"
#include "vehicles/train/TrainStatCounter.h"
#include "weapons/WeaponsController.h"

namespace game {

void StationaryTurret::DeactivateCarTurret(int) {
    StandUp();
    ResetRotation();
}

void StationaryTurret::Update() {
    if (!Active) return;
    if (_trainStatCounter) _trainStatCounter->Meter(float(AmmoCount));
    RotateGun();
    const auto* controls = Trundor::GameController::Instance();
    if (controls && controls->StationaryWeaponButton && controls->StationaryWeaponButton->IsPressed()) Shoot();
}

void StationaryTurret::Shoot() {
    if (!_weapon || _weapon->waitFire || (_useAmmo && AmmoCount <= 0)) return;
    _weapon->Fire(MyCamera.Get(), Crosshair(), OwnCar());
    if (!_weapon->waitFire) return;  // there was nothing to aim at
    --AmmoCount;
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->AddBulletShot(1);
    LoggerHelper::Log(Name() + " [TrainTurret] Fire()");
}

}  // namespace game
