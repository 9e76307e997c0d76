#pragma once

#include "online/vehicles/guns/Missile.h"
#include "online/vehicles/guns/Targets.h"
#include "online/vehicles/guns/Weapon.h"

namespace game::DraxumCOnline::Orvennic {

// Turns a gun to the side and up and down, within its limits.
class GimbalController : public Component {
public:
    Ref<Transform> horizontalPivot, verticalPivot;
    float speed = 90;                     // degrees a second
    Vector2 verticalLimits{-80, 15};      // degrees, least and most; below 0 is up
    Vector2 horizontalLimits{-180, 180};  // all round

    // Returns the degrees that the gun is still off the target.
    float TrackPosition(Vector3 target, bool snap);
    void ResetGimbal(bool snap);

private:
    float Turn(Vector2 angles, bool snap);
};

enum class TurretMode { Independent, Manual, Auto };

// A gun that follows its target by itself. It aims on every device, but fires only on the device that controls it.
class Turret : public Component {
public:
    TurretMode turretMode = TurretMode::Independent;
    bool lockToTarget = false;  // true: turns to the target at once
    bool aimAssist = true;
    float aimAssistAngleThreshold = 3;  // degrees off the target within which the barrels aim exactly
    Ref<Transform> aimAssistReferenceTransform;
    bool leadTarget = true;
    // If null, those on or below this object are used.
    Ref<GimbalController> gimbalController;
    Ref<Weapon> weapon;
    Ref<TargetSelector> targetSelector;

    Transform* Target() const { return target.Get(); }
    virtual void SetTarget(Transform* newTarget) { target = Ref<Transform>(newTarget); }

    void Wake() override;
    void Update() override;

protected:
    void UpdateTarget();
    void TrackTarget();
    virtual void TurretControlUpdate() {}

    Ref<Transform> target;
    float firingAngle = 0;  // degrees that the gun is off its target
};

// Fires in bursts of random length.
class GunTurret : public Turret {
public:
    // All in seconds.
    float minFiringInterval = 0.5f, maxFiringInterval = 2;  // between two bursts
    float minFiringPeriod = 1, maxFiringPeriod = 2;         // of a burst
    float minFiringAngle = 5;                               // degrees off the target at which it stops firing
    bool noTargetReturnToCenter = true;

    bool IsFiring() const { return firing; }
    void OnDisable() override { StopFiring(); }

protected:
    void TurretControlUpdate() override;
    void UpdateFiring();
    void StartFiring();
    void StopFiring();

private:
    double firingStateStartTime = 0;
    float nextFiringStatePeriod = 0;
    bool firing = false;
};

// Fires one missile after the other once it has locked onto its target.
class MissileTurret : public Turret {
public:
    Ref<TargetLocker> targetLocker;                         // if null, that of the turret's weapon is used
    float minFiringInterval = 0.5f, maxFiringInterval = 2;  // seconds
    bool noTargetReturnToCenter = true;

    void SetTarget(Transform* newTarget) override;

    void Wake() override;

protected:
    void TurretControlUpdate() override;

private:
    void UpdateFiring();
    void FireOnce();

    double firingStateStartTime = 0;
    float nextFiringStatePeriod = 0;
};

}  // namespace game::DraxumCOnline::Orvennic
