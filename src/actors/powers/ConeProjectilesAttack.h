#pragma once

#include "actors/powers/ProjectileSuperPower.h"

namespace game {

// Throws several projectiles at once, in a fan straight ahead, wherever the target is.
class ConeProjectilesAttack : public ProjectileSuperPower {
public:
    int projectileCount = 3;
    float coneAngle = 45;     // degrees between the first and the last
    float spawnDistance = 1;  // metres from the power to the places where they appear

    ConeProjectilesAttack() { finishDelay = 0.2f; }

protected:
    Vector3 Direction() const override;
    void SpawnProjectile(Vector3 direction) override;
};

}  // namespace game
