#include "online/vehicles/Turret_Vehicle.h"

#include <algorithm>
#include <cmath>

#include "core/UsualFrame.h"
#include "engine/math/MathHelpers.h"
#include "online/vehicles/guns/Weapon.h"
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "vehicles/GameController.h"

namespace game::TarnwickOnline {

void Turret_Vehicle::Start() {
    _weapon = Ref<DraxumCOnline::Orvennic::GunWeapon>(GetComponentInChildren<DraxumCOnline::Orvennic::GunWeapon>(true));
    if (_horizontalRotor) _startHorRotation = _horizontalRotor->LocalRotation();
    if (_verticalRotor) _startVerRotation = _verticalRotor->LocalRotation();
}

std::vector<Ref<GameObject>> Turret_Vehicle::Controls(const ViewController& view) const {
    return view.PlainVehicleView();
}

void Turret_Vehicle::Show(bool on) {
    manned = on;
    for (const Ref<GameObject>& object : _objectsToActive)
        if (object) object->SetActive(on);
    for (const Ref<GameObject>& object : _objectsToDeactive)
        if (object) object->SetActive(!on);
}

// Tells the other devices nothing and takes no ownership, so that others can use their copies of the gun meanwhile.
bool Turret_Vehicle::Activate(SeatType) {
    if (_horizontalRotor) _horizontalRotor->SetLocalRotation(_startHorRotation);
    if (_verticalRotor) _verticalRotor->SetLocalRotation(_startVerRotation);
    Show(true);
    // Behind the gun, as enemies would take it for a wall if the player were in the middle of it.
    if (LocalPlayer* player = LocalPlayer::Instance()) player->MoveTo(transform.TransformPoint({0, 0.2f, -2}));
    if (auto* controls = Trundor::GameController::Instance()) controls->ShowTankControls(SeatType::Rifleman, Type());
    return true;
}

void Turret_Vehicle::Deactivate() {
    StopShooting();
    Show(false);
}

void Turret_Vehicle::StartShooting() {
    if (_weapon && !std::exchange(_shootingStarted, true)) _weapon->StartShooting();
}

void Turret_Vehicle::StopShooting() {
    if (_weapon && std::exchange(_shootingStarted, false)) _weapon->StopShootinig();
}

void Turret_Vehicle::Update() {
    if (!manned) return;
    const Vector2 look = LookJoystick::DeltaPos() * UsualFrame;
    if (_horizontalRotor) _horizontalRotor->Rotate({0, look.x * ROTATE_HOR_SPEED, 0});
    if (_verticalRotor) {
        const float now = Math::DeltaAngle(0, _verticalRotor->LocalEulerAngles().x);
        _verticalRotor->SetLocalEulerAngles(
            {std::clamp(now - look.y * ROTATE_VER_SPEED, _verticalLimits.x, _verticalLimits.y), 0, 0});
    }
    const auto* controls = Trundor::GameController::Instance();
    controls && controls->tankShootButton && controls->tankShootButton->IsPressed() ? StartShooting() : StopShooting();
}

}  // namespace game::TarnwickOnline
