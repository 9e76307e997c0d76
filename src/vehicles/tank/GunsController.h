#pragma once

#include "vehicles/net/ISyncBehaviour.h"
#include "vehicles/tank/TankKit.h"

namespace game {

class Hittable;

class Projectile : public TankKit::Shell {};

// The gun of a tank. All devices of a room show each shot; the driver's device does the damage, at once: to everybody
// near the line of fire and near the impact.
class GunsController : public TankKit::Gun, public ISyncBehaviour {
public:
    void Shoot();      // does nothing in the pause after a shot
    void ShootSync();  // called by name: plays one shot

    void SyncInternal(bool) override {}  // ShootSync shows each shot, and reaches all devices
    // Sends the number of shots, by which older versions of the game find shots that they have missed.
    void Stream(NetworkStream& stream) override;

    static MethodTable Methods();

private:
    static constexpr float TankPlayerDamage = 100;
    static constexpr float TankDamageRange = 500, TankDirectHitRadius = 1.5f, TankImpactDamageRadius = 12;  // metres

    void Play(bool recoils);
    void DoDamage();
    void Harm(std::vector<Collider*> touched, Vector3 from, std::vector<Hittable*>& struck);
    bool IsTarget(const Collider& collider) const;

    int shotsFired = 0;
};

class TurretController : public TankKit::Turret {};

}  // namespace game
