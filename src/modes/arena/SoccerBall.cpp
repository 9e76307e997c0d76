#include "modes/arena/SoccerBall.h"

#include <algorithm>

#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

namespace game {

float SoccerBall::ExplosionDistance(Vector3 origin) const {
    float nearest = INFINITY;
    for (const auto* collider : GetComponentsInChildren<Collider>())
        if (collider->Enabled() && !collider->IsTrigger())
            nearest = std::min(nearest, Vector3::Distance(origin, collider->ClosestPoint(origin)));
    if (nearest < INFINITY) return nearest;
    const auto* body = GetComponent<Body>();
    return Vector3::Distance(origin, body ? body->WorldCenterOfMass() : transform.Position());
}

bool SoccerBall::IsInsideExplosionRadius(Vector3 origin, float radius) const {
    return radius > 0 && ExplosionDistance(origin) <= radius;
}

void SoccerBall::ApplyExplosionForce(Vector3 origin, float radius, float force, float upwardModifier) {
    auto* body = GetComponent<Body>();
    if (!body || force <= 0 || !IsInsideExplosionRadius(origin, radius)) return;
    const Vector3 way = body->WorldCenterOfMass() - origin;
    const Vector3 away = way.Length() < 0.001f ? Vector3::Up : way.Normalized();
    const float falloff = 1 - Math::Clamp01(ExplosionDistance(origin) / radius);
    if (falloff <= 0) return;
    const float strength =
        std::min(std::max(falloff * _explosionForceMultiplier * force, _minimumExplosionVelocityChange),
                 _maxExternalVelocityChange);
    body->WakeUp();
    body->AddForce((away + Vector3::Up * upwardModifier).Normalized() * strength, ForceMode::VelocityChange);
}

void SoccerBall::TakeHit(const Hit& hit) {
    if (const Shockwave* blast = hit.blast)
        ApplyExplosionForce(blast->center, blast->radius, blast->force, blast->lift);
}

}  // namespace game
