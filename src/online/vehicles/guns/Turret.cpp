#include "online/vehicles/guns/Turret.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "online/vehicles/guns/Shooter.h"
#include "online/vehicles/guns/Triggerable.h"

namespace game::DraxumCOnline::Orvennic {

// --- Turning ---

// Returns how many degrees the two pivots are then still off these angles.
float GimbalController::Turn(Vector2 angles, bool snap) {
    if (!horizontalPivot || !verticalPivot) return 0;
    angles = {std::clamp(Math::DeltaAngle(0, angles.x), verticalLimits.x, verticalLimits.y),
              std::clamp(Math::DeltaAngle(0, angles.y), horizontalLimits.x, horizontalLimits.y)};
    const float step = snap ? 360 : speed * Time().Delta();
    const float pitch = Math::MoveTowardsAngle(verticalPivot->LocalEulerAngles().x, angles.x, step);
    const float yaw = Math::MoveTowardsAngle(horizontalPivot->LocalEulerAngles().y, angles.y, step);
    verticalPivot->SetLocalEulerAngles({pitch, 0, 0});
    horizontalPivot->SetLocalEulerAngles({0, yaw, 0});
    return std::max(std::abs(Math::DeltaAngle(pitch, angles.x)), std::abs(Math::DeltaAngle(yaw, angles.y)));
}

float GimbalController::TrackPosition(Vector3 target, bool snap) {
    if (!horizontalPivot || !verticalPivot) return 0;
    const Transform* base = horizontalPivot->Parent();
    const Vector3 way = target - verticalPivot->Position();
    const Vector3 local = base ? base->InverseTransformDirection(way) : way;
    Turn({-std::atan2(local.y, std::hypot(local.x, local.z)) * RadiansToDegrees,
          std::atan2(local.x, local.z) * RadiansToDegrees},
         snap);
    return Vector3::Angle(verticalPivot->Forward(), way);
}

void GimbalController::ResetGimbal(bool snap) { Turn({}, snap); }

// --- Aiming ---

void Turret::Wake() {
    const auto find = [this]<class T>(Ref<T>& part) {
        if (!part) part = Ref<T>(GetComponentInChildren<T>(true));
    };
    find(gimbalController);
    find(weapon);
    find(targetSelector);
    if (!aimAssistReferenceTransform && gimbalController) aimAssistReferenceTransform = gimbalController->verticalPivot;
}

void Turret::Update() {
    if (turretMode == TurretMode::Manual) return;
    UpdateTarget();
    TurretControlUpdate();
}

void Turret::UpdateTarget() {
    if (targetSelector && target != targetSelector->SelectedTarget()) SetTarget(targetSelector->SelectedTarget());
}

void Turret::TrackTarget() {
    if (!target || !gimbalController || !weapon) return;
    Vector3 point = MiddleOf(*target);
    if (leadTarget && targetSelector && gimbalController->verticalPivot && std::isfinite(weapon->Speed()))
        point = GetInterceptPoint(gimbalController->verticalPivot->Position(), weapon->Speed(), point,
                                  targetSelector->TargetVelocity());
    firingAngle = gimbalController->TrackPosition(point, lockToTarget);
    if (!aimAssist || !aimAssistReferenceTransform) return;
    const float off =
        Vector3::Angle(aimAssistReferenceTransform->Forward(), point - aimAssistReferenceTransform->Position());
    off < aimAssistAngleThreshold ? weapon->Aim(point) : weapon->ClearAim();
}

// --- Guns ---

void GunTurret::TurretControlUpdate() {
    if (target) {
        TrackTarget();
        return UpdateFiring();
    }
    if (firing) StopFiring();
    if (noTargetReturnToCenter && gimbalController) gimbalController->ResetGimbal(false);
}

void GunTurret::UpdateFiring() {
    if (firingAngle > minFiringAngle || !IsWorkedHere(*this)) {
        if (firing) StopFiring();
    } else if (Time().Now() - firingStateStartTime > nextFiringStatePeriod) {
        firing ? StopFiring() : StartFiring();
    }
}

void GunTurret::StartFiring() {
    firing = true;
    nextFiringStatePeriod = Random().Range(minFiringPeriod, maxFiringPeriod);
    firingStateStartTime = Time().Now();
    if (weapon && weapon->triggerable) weapon->triggerable->StartTriggering();
}

void GunTurret::StopFiring() {
    firing = false;
    nextFiringStatePeriod = Random().Range(minFiringInterval, maxFiringInterval);
    firingStateStartTime = Time().Now();
    if (weapon && weapon->triggerable) weapon->triggerable->StopTriggering();
}

// --- Missiles ---

void MissileTurret::Wake() {
    Turret::Wake();
    auto* launcher = dynamic_cast<MissileWeapon*>(weapon.Get());
    if (!targetLocker && launcher) {
        if (!launcher->targetLocker) launcher->targetLocker = launcher->GetComponent<TargetLocker>();
        targetLocker = launcher->targetLocker;
    }
    if (targetLocker && !targetLocker->lockingReference && gimbalController)
        targetLocker->lockingReference = gimbalController->verticalPivot;
}

void MissileTurret::SetTarget(Transform* newTarget) {
    Turret::SetTarget(newTarget);
    if (targetLocker && IsWorkedHere(*this)) targetLocker->SetTarget(newTarget);
}

void MissileTurret::TurretControlUpdate() {
    if (target) {
        TrackTarget();
        UpdateFiring();
    } else if (noTargetReturnToCenter && gimbalController) {
        gimbalController->ResetGimbal(false);
    }
}

void MissileTurret::UpdateFiring() {
    if (!targetLocker || !targetLocker->IsLocked() || !IsWorkedHere(*this)) return;
    if (Time().Now() - firingStateStartTime > nextFiringStatePeriod) FireOnce();
}

void MissileTurret::FireOnce() {
    if (weapon && weapon->triggerable) weapon->triggerable->TriggerOnce();
    nextFiringStatePeriod = Random().Range(minFiringInterval, maxFiringInterval);
    firingStateStartTime = Time().Now();
}

}  // namespace game::DraxumCOnline::Orvennic
