#pragma once

#include "vehicles/net/ISyncBehaviour.h"
#include "vehicles/tank/TankKit.h"

namespace game {

class Hittable;

class Projectile : public TankKit::Shell {};

// The gun of a tank. All devices of a room see each shot; the driver's one says whom it harms: everybody near its line
// of fire and near the impact, at once.
class GunsController : public TankKit::Gun, public ISyncBehaviour {
public:
    void Shoot();      // when it is ready
    void ShootSync();  // called by name: plays one shot

    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;  // the number of shots, for those who missed some

    static MethodTable Methods();

private:
    static constexpr float TankPlayerDamage = 100;
    static constexpr float TankDamageRange = 500, TankDirectHitRadius = 1.5f, TankImpactDamageRadius = 12;  // metres

    void Play(bool recoils);
    void DoDamage();
    void Harm(std::vector<Collider*> touched, Vector3 from, std::vector<Hittable*>& struck);
    bool IsTarget(const Collider& collider) const;

    int shotsFired = 0, receivedShotsFired = 0;
    bool hasReceived = false;
};

class TurretController : public TankKit::Turret {};

}  // namespace game
