#pragma once

#include "engine/base/Component.h"

namespace game {

// The ball of a soccer match.
class SoccerBall : public Component {
public:
    float _explosionForceMultiplier = 0.02f;
    float _minimumExplosionVelocityChange = 2;  // metres a second
    float _maxExternalVelocityChange = 18;

    bool IsInsideExplosionRadius(Vector3 origin, float radius) const;
    void ApplyExplosionForce(Vector3 origin, float radius, float force, float upwardModifier);

private:
    float ExplosionDistance(Vector3 origin) const;
};

}  // namespace game
