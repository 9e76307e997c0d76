#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/RollingBall.h"

// Helps a ball that is fast enough to roll along the ramps round the pitch, instead of falling back at once.
namespace game {

using AssistMode = SoccerSurface::RampAssistMode;

// Direction of the steepest descent; zero on level ground.
static Vector3 DownSlope(Vector3 normal) {
    const Vector3 pull = Vector3::ProjectOnPlane(Physics().Gravity(), normal);
    return pull.SqrLength() > 0.001f ? pull.Normalized() : Vector3();
}

bool RollingBall::IsRamp(const SoccerSurface* surface) const {
    return _useRampAssist && surface && surface->_surfaceType == SoccerSurface::SurfaceType::Ramp &&
           surface->AssistMode() != AssistMode::None;
}

void RollingBall::WatchRamp() {
    const double now = Time().Now();
    const SoccerSurface* ramp = _groundSurface.Get();
    if (!IsRamp(ramp)) return;
    _rampContactUntil = now + _groundedGraceSeconds;
    const Vector3 down = DownSlope(_groundNormal);
    if (now <= _rampAssistUntil || _rampAssistRequiresRearm || down == Vector3::Zero) return;
    const Vector3 velocity = Vector3::ProjectOnPlane(body->Velocity(), _groundNormal);
    const float enough = ramp->RampActivationMinSpeed();
    if (velocity.Length() < enough) return;
    const float falls = Vector3::Dot(down, velocity);
    const Vector3 sideways = velocity - down * falls;
    const bool uphill = falls <= -0.35f * enough;
    if (!uphill && (sideways.Length() < enough || falls > ramp->RampDownhillDriftLimit())) return;
    _rampAssistDirection = (uphill ? velocity : sideways).Normalized();
    _rampAssistRequiresRearm = true;
    _rampAssistUntil = now + ramp->RampCarryDuration();
}

float RollingBall::SlopeGravityOn(const SoccerSurface* surface, Vector3 normal, Vector3 velocity) const {
    const Vector3 down = DownSlope(normal);
    if (!IsRamp(surface) || down == Vector3::Zero) return _groundSlopeGravityMultiplier;
    const Vector3 along = Vector3::ProjectOnPlane(velocity, normal);
    const float falls = Vector3::Dot(down, along), enough = surface->RampActivationMinSpeed();
    if (falls < -0.25f * enough) return surface->RampUphillGravityMultiplier();
    if (falls > surface->RampDownhillDriftLimit()) return surface->RampDownhillGravityMultiplier();
    return (along - down * falls).Length() >= 0.5f * enough ? surface->RampSideGravityMultiplier()
                                                            : _groundSlopeGravityMultiplier;
}

Vector3 RollingBall::AssistOnRamp(const SoccerSurface& ramp, Vector3 normal, Vector3 along) {
    const Vector3 down = DownSlope(normal);
    if (down == Vector3::Zero) return along;
    if (Time().Now() > _rampAssistUntil) {
        if (along.Length() <= 0.5f * ramp.RampActivationMinSpeed()) _rampAssistRequiresRearm = false;
        return along;
    }
    if (const float falls = Vector3::Dot(down, along); falls > ramp.RampDownhillDriftLimit())
        along -= down * (falls - ramp.RampDownhillDriftLimit());
    const Vector3 way = Vector3::ProjectOnPlane(_rampAssistDirection, normal).Normalized();
    if (ramp.AssistMode() != AssistMode::ArcadeCarry || way == Vector3::Zero) return along;
    const float target = ramp.RampMaxAssistSpeed() > 0 ? std::min(ramp.RampMinCarrySpeed(), ramp.RampMaxAssistSpeed())
                                                       : ramp.RampMinCarrySpeed();
    const float speed = Vector3::Dot(way, along);
    if (speed >= target) return along;
    return along +
           way * (Math::MoveTowards(speed, target, ramp.RampCarryAcceleration() * Time().PhysicsStep()) - speed);
}

}  // namespace game
