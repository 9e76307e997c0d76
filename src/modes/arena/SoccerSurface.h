#pragma once

#include "engine/base/Component.h"
#include "engine/physics/PhysicsMaterial.h"

namespace game {

// A piece of a soccer pitch, with the values that decide how the ball bounces off it and rolls over it. They apply to
// all colliders of this object and its children.
class SoccerSurface : public Component {
public:
    enum class SurfaceType { Floor, Wall, Ramp, Custom };
    // How a ramp helps a ball that is fast enough.
    enum class RampAssistMode { None, PreserveMomentum, ArcadeCarry };

    SurfaceType _surfaceType = SurfaceType::Floor;
    float _bounciness = 0.25f;
    float _dynamicFriction = 0.45f, _staticFriction = 0.45f;
    float _rollingResistanceMultiplier = 1;
    float _slopeGravityMultiplier = 1;  // part of gravity's pull down the slope that acts on the ball
    float _contactPushMultiplier = 1, _contactHopMultiplier = 1;

    // --- Ramps. Speeds are in metres a second. ---
    RampAssistMode _rampAssistMode = RampAssistMode::None;
    float _rampActivationMinSpeed = 1.2f;
    float _rampCarryDuration = 1.5f;  // seconds
    float _rampMinCarrySpeed = 4.5f, _rampMaxAssistSpeed = 10;
    float _rampCarryAcceleration = 8;
    float _rampUphillGravityMultiplier = 0.08f, _rampSideGravityMultiplier = 0.15f, _rampDownhillGravityMultiplier = 1;
    float _rampDownhillDriftLimit = 1.2f;  // greatest downhill speed while the ramp helps the ball

    bool _applyRuntimeMaterial = true;

    RampAssistMode AssistMode() const { return _rampAssistMode; }
    float Bounciness() const { return _bounciness; }
    float DynamicFriction() const { return _dynamicFriction; }
    float RollingResistanceMultiplier() const { return _rollingResistanceMultiplier; }
    float SlopeGravityMultiplier() const { return _slopeGravityMultiplier; }
    float ContactPushMultiplier() const { return _contactPushMultiplier; }
    float ContactHopMultiplier() const { return _contactHopMultiplier; }
    float RampActivationMinSpeed() const { return _rampActivationMinSpeed; }
    float RampCarryDuration() const { return _rampCarryDuration; }
    float RampMinCarrySpeed() const { return _rampMinCarrySpeed; }
    float RampCarryAcceleration() const { return _rampCarryAcceleration; }
    float RampMaxAssistSpeed() const { return _rampMaxAssistSpeed; }
    float RampUphillGravityMultiplier() const { return _rampUphillGravityMultiplier; }
    float RampSideGravityMultiplier() const { return _rampSideGravityMultiplier; }
    float RampDownhillGravityMultiplier() const { return _rampDownhillGravityMultiplier; }
    float RampDownhillDriftLimit() const { return _rampDownhillDriftLimit; }

    // Sets the usual values of this surface type.
    void ApplyPresetDefaults(SurfaceType type);

    void Wake() override;

private:
    PhysicsMaterialRef _runtimeMaterial;
};

}  // namespace game
