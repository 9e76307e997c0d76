#pragma once

#include "actors/powers/ProjectileSuperPower.h"

namespace game {

// Throws several at once, in a fan straight ahead, whoever stands there.
class ConeProjectilesAttack : public ProjectileSuperPower {
public:
    int projectileCount = 3;
    float coneAngle = 45;     // degrees from the first to the last
    float spawnDistance = 1;  // metres from the power at which they start

    ConeProjectilesAttack() { finishDelay = 0.2f; }

protected:
    Vector3 Direction() const override;
    void SpawnProjectile(Vector3 direction) override;
};

}  // namespace game
