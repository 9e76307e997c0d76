#pragma once

#include "online/vehicles/guns/Projectile.h"
#include "online/vehicles/guns/Targets.h"
#include "online/vehicles/guns/Weapon.h"

namespace game::DraxumCOnline::Orvennic {

// A missile that steers towards what its weapon has locked onto. Without a lock it flies on and explodes after a while.
class Missile : public RigidbodyProjectile {
public:
    float noLockLifetime = 4;        // seconds
    float topSpeed = 160;            // metres a second
    float acceleration = 120;        // metres a second, each second
    float turnRate = 100;            // degrees a second
    float proximity = 4;             // metres from the target at which the missile explodes
    Ref<TargetLocker> targetLocker;  // if null, the one on this object is used

    Missile() { speed = 0; }  // the missile's engine moves it

    void SetTarget(Transform* target);
    void SetLockState(TargetLocker::LockState state);

    float Speed() const override { return topSpeed; }
    float Range() const override;
    void AddVelocity(Vector3 velocity) override;

    void Wake() override;
    void OnEnable() override;
    void Update() override;
    void PhysicsStep() override;

protected:
    float LongestLife() const override { return 20; }
    void OnTooOld() override { Explode(); }

private:
    void Explode();

    float unlockedFor = 0;  // seconds since the missile last saw its target
};

// A launcher of missiles. Its locker runs on the device that works the gun, and tells the others the target, as each
// device steers its own copies of the missiles. So the weapon must stand on an object with a network view of its own,
// that of its barrel.
class MissileWeapon : public Weapon {
public:
    Ref<TargetLocker> targetLocker;  // if null, the one on this object is used

    void Wake() override;
    void Update() override;

    static MethodTable Methods();

private:
    void OnMissileLaunched(Projectile& projectile);
    void TellLock();
    void SetLock(int view, bool locked, const CallInfo& info);
};

}  // namespace game::DraxumCOnline::Orvennic
