#pragma once

#include "engine/base/Event.h"
#include "engine/base/Methods.h"
#include "online/vehicles/guns/Shooter.h"
#include "online/vehicles/guns/WeaponUnit.h"

namespace game::DraxumCOnline::Orvennic {

class Projectile;

// A barrel that fires projectiles. The device that works the gun tells all others where and when a shot leaves the
// barrel, and each moves a copy of it. So this object needs a network view of its own. The barrel belongs to the
// vehicle above it, or stands by itself.
class ProjectileWeaponUnit : public WeaponUnit {
public:
    Ref<Transform> spawnPoint;         // the point where shots leave, in its forward direction; null: this object
    Ref<GameObject> projectilePrefab;  // a template with a Projectile
    Ref<AudioSource> shotSound;        // heard on every device; null: the owner of the gun plays a sound itself
    bool addLauncherVelocityToProjectile = false;
    Event<Projectile&> onProjectileLaunched;  // raised on every device

    void Fire();

    void TriggerOnce() override { Fire(); }
    float Speed() const override;
    float Range() const override;
    void Aim(Vector3 point) override;
    void ClearAim() override;

    void Start() override { shooter = Shooter::Of(*this); }

    static MethodTable Methods();

private:
    Transform& Muzzle() const { return spawnPoint ? *spawnPoint : transform; }
    void FireOnClients(Vector3 position, Quaternion rotation, double shotTime, int ownerViewId, const CallInfo& info);

    Shooter shooter;
};

}  // namespace game::DraxumCOnline::Orvennic
