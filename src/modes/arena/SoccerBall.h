#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {

// The ball of a soccer match.
class SoccerBall : public Component, public Hittable {
public:
    float _explosionForceMultiplier = 0.02f;
    float _minimumExplosionVelocityChange = 2;  // metres a second
    float _maxExternalVelocityChange = 18;

    bool IsInsideExplosionRadius(Vector3 origin, float radius) const;
    void ApplyExplosionForce(Vector3 origin, float radius, float force, float upwardModifier);

    Kind HitKind() const override { return Kind::Ball; }
    void TakeHit(const Hit& hit) override;  // only a blast moves it more than its own touch does

private:
    float ExplosionDistance(Vector3 origin) const;
};

}  // namespace game
