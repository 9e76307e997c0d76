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

    // Answers how many degrees it is still off.
    float TrackPosition(Vector3 target, bool snap);
    void ResetGimbal(bool snap);

private:
    float Turn(Vector2 angles, bool snap);
};

enum class TurretMode { Independent, Manual, Auto };

// A gun that follows its target by itself. It aims on every device and fires only on that of its controller.
class Turret : public Component {
public:
    TurretMode turretMode = TurretMode::Independent;
    bool lockToTarget = false;  // turns at once
    bool aimAssist = true;
    float aimAssistAngleThreshold = 3;  // degrees: so near it aims exactly
    Ref<Transform> aimAssistReferenceTransform;
    bool leadTarget = true;
    // At first those on or below its object.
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
    float firingAngle = 0;  // degrees that it is still off
};

// Fires in bursts of random length.
class GunTurret : public Turret {
public:
    // Seconds.
    float minFiringInterval = 0.5f, maxFiringInterval = 2;  // between two bursts
    float minFiringPeriod = 1, maxFiringPeriod = 2;         // of a burst
    float minFiringAngle = 5;                               // degrees: farther off it holds its fire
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

// Fires one missile after the other at what it has locked onto.
class MissileTurret : public Turret {
public:
    Ref<TargetLocker> targetLocker;                         // at first that of its weapon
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
