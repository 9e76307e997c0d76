#pragma once

#include <map>
#include <optional>

#include "engine/base/Component.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "modes/arena/SoccerSurface.h"

namespace game {

// A light, soft ball. The physics treats players' bodies like hard walls, so this class computes what a touch does: the
// ball moves along with whoever pushes it, hops, bounces off walls and rolls out. Speeds are in metres a second,
// resistances in metres a second lost each second, times in seconds.
class RollingBall : public Component {
public:
    // --- The body ---
    float _mass = 12;
    float _drag = 0.18f, _angularDrag = 0.5f;
    float _maxSpeed = 20, _maxAngularSpeed = 28;
    float _bounciness = 0.04f, _dynamicFriction = 0.55f, _staticFriction = 0.65f;

    // --- Pushes. An inflatable ball keeps pace with whoever pushes it; any other takes over a part of the speed. ---
    bool _useContactPushAssist = true, _useInflatablePush = true;
    float _inflatablePushMultiplier = 2.4f;
    float _maxInflatablePushVelocityChange = 2.08f;  // in one physics step
    float _minimumInflatablePushSpeed = 0.08f;
    float _continuousPushAcceleration = 28;
    float _inflatableSeparationDistance = 0.02f;  // metres that a push moves the ball away in one physics step
    float _pushAssistMultiplier = 0.25f, _minimumPushSpeed = 0.25f, _maxPushVelocityChange = 0.65f;
    float _pushMassInfluence = 0.25f, _pushAngleInfluence = 0.85f;

    // --- Hops: a low kick lifts the ball ---
    bool _useContactHop = false;
    float _contactHopVelocityChange = 0, _contactHopSpeedMultiplier = 0;
    float _contactHopMassMultiplier = 0.03f;
    float _maxContactHopVelocityChange = 0;
    float _minimumHopContactSpeed = 0.35f;
    float _groundContactHopMultiplier = 0, _maxGroundContactHopVelocityChange = 0;
    float _groundContactMaxNormalizedHitHeight = -0.15f;  // -1 is the lowest point of the ball, 1 its highest
    float _hopCooldownSeconds = 0.3f;

    // --- Hops caused by players who jump into the ball ---
    bool _useJumpContactHop = false;
    float _minimumJumpContactVerticalSpeed = 0.25f, _minimumJumpContactHorizontalSpeed = 1.2f;
    float _jumpContactHopVelocityChange = 0, _jumpContactHopSpeedMultiplier = 0,
          _jumpContactHorizontalSpeedMultiplier = 0;
    float _aerialContactLiftVelocityChange = 0;
    float _aerialContactMinNormalizedHitHeight = -0.2f;
    float _maxJumpContactHopVelocityChange = 0;
    float _jumpContactHopCooldownSeconds = 0.2f;

    // --- Bounces off players, and off bodies that are moved by another device than the ball ---
    float _networkContactBounceMultiplier = 0, _networkContactSeparationVelocity = 0;
    float _minimumNetworkBounceSpeed = 0.2f;

    // --- Ground and walls ---
    float _defaultFloorRollingResistanceMultiplier = 1.4f;
    float _defaultWallBounciness = 0.08f, _defaultWallTangentialDamping = 0.55f;
    bool _useRampAssist = false;
    float _rollingResistance = 0.28f, _airResistance = 0.18f, _angularRollingResistance = 1.8f;
    float _stopSpeed = 0.04f;
    float _groundedGraceSeconds = 0.12f;
    // For a while after a push the ball rolls more easily.
    float _postPushInertiaSeconds = 2.8f;
    float _postPushRollingResistanceMultiplier = 0.1f, _postPushAirResistanceMultiplier = 0.18f,
          _postPushAngularResistanceMultiplier = 0.23f;

    float _maxNetworkInteractionVelocityChange = 18;  // largest change of speed by one touch; 0: no limit

    void Wake() override;

protected:
    // A player, vehicle or other object that touches the ball.
    struct Toucher {
        Vector3 hitPoint;
        Vector3 contactVelocity;  // relative to the ball
        Vector3 velocity;
        Vector3 center;
        float mass = 1;
        bool airborne = false;
        const SoccerSurface* surface = nullptr;
    };

    virtual Vector3 Velocity() const { return body->Velocity(); }
    Vector3 Center() const { return body->WorldCenterOfMass(); }

    // --- Objects that touch the ball (RollingBall.Touchers.cpp) ---
    // Returns true for a part that isn't built yet: it doesn't push the ball.
    static bool IsBuildingPreview(const Collider& collider);
    static bool IsInteractive(const Collider& collider);  // a body, player or car, which can push the ball
    // Describe the toucher: at a given point of the ball, or from a contact of the physics.
    Toucher DescribeToucher(const Collider& collider, Vector3 hitPoint);
    Toucher DescribeToucher(const Collision& collision);

    // --- Effects of a touch ---
    Vector3 ChangeBy(const Toucher& toucher);  // change of the ball's velocity by this touch
    Vector3 ChangeBy(const Collision& collision);
    void Apply(Vector3 change);
    void AnswerContact(const Collision& collision);
    void WatchGround(const Collision& collision);
    void WasPushed();  // makes the ball roll more easily for a while
    void CapSpeed();

    void Roll();  // slows the rolling ball down; called in every physics step
    void ResetContacts(double mayHopFrom);

    Ref<Body> body;
    float _interactionRadius = 1;  // metres from the ball's middle to its surface

private:
    struct Aim {
        Vector3 velocity;  // horizontal
        float change;      // largest change of velocity in one physics step, in metres a second
    };

    Vector3 VelocityOf(const Collider& collider);
    // Returns the velocity from the last two positions, for colliders without body or character controller.
    Vector3 StepOf(const Collider& collider);
    float MassFactor(float mass) const;
    float HeightOfHit(Vector3 hitPoint) const;

    std::optional<Aim> AimOfPush(const Toucher& toucher) const;
    Vector3 PushBy(const Toucher& toucher) const;
    Vector3 JumpHopBy(const Toucher& toucher);
    Vector3 HopBy(const Toucher& toucher, bool isGround);
    Vector3 BounceOff(const Toucher& toucher) const;
    void BounceOffWall(const Collision& collision, const SoccerSurface* surface);

    // --- Ramps (RollingBall.Ramps.cpp) ---
    bool IsRamp(const SoccerSurface* surface) const;
    void WatchRamp();
    float SlopeGravityOn(const SoccerSurface* surface, Vector3 normal, Vector3 velocity) const;
    Vector3 AssistOnRamp(const SoccerSurface& ramp, Vector3 normal, Vector3 along);

    bool WasJustPushed() const;
    bool IsGrounded() const;

    double _lastInflatablePushTime = -INFINITY;
    double _groundedUntil = -INFINITY, _lastGroundContactTime = -INFINITY;
    double restsSince = 0;
    double _nextHopAllowedTime = 0, _nextJumpContactHopAllowedTime = 0;
    float _groundRollingResistanceMultiplier = 1, _groundSlopeGravityMultiplier = 1;
    Ref<SoccerSurface> _groundSurface;
    Vector3 _groundNormal = Vector3::Up;
    double _rampContactUntil = -INFINITY, _rampAssistUntil = -INFINITY;
    Vector3 _rampAssistDirection;
    // True once a ramp has helped the ball. Ramps help again after the ball has slowed down or left.
    bool _rampAssistRequiresRearm = false;
    std::map<int, Vector3> _lastColliderPositions;  // positions one step ago, by the ids of the colliders
};

}  // namespace game
