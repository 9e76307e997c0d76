#pragma once

#include <memory>
#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/NotCopied.h"

class btRigidBody;

namespace engine {

// The effect of a force: a push over time, a push at once, or the same two without regard to the mass.
enum class ForceMode { Force, Impulse, Acceleration, VelocityChange };

// Axes that a body cannot move along or turn about, as bits to be added.
namespace Freeze {
inline constexpr int None = 0, PositionX = 2, PositionY = 4, PositionZ = 8, RotationX = 16, RotationY = 32,
                     RotationZ = 64, Position = 14, Rotation = 112, All = 126;
}

// Gives an object a mass: gravity, forces and contacts move it. All colliders on the object and below it (down to the
// next body) are its shape. A kinematic body is moved by the game alone and pushes the others.
//
// Writing the transform puts a body somewhere at once; it keeps its velocity.
class Body : public Component {
public:
    Body();
    Body(const Body& original);
    ~Body() override;

    float Mass() const { return mass; }  // kilograms
    void SetMass(float kilograms);
    // The part of the speed that is lost each second.
    float Drag() const { return drag; }
    void SetDrag(float newDrag);
    float AngularDrag() const { return angularDrag; }
    void SetAngularDrag(float newDrag);
    bool UsesGravity() const { return gravity; }
    void SetUsesGravity(bool on);
    bool IsKinematic() const { return kinematic; }
    void SetKinematic(bool on);
    int FrozenAxes() const { return frozenAxes; }  // see Freeze
    void SetFrozenAxes(int axes);
    void SetMaxAngularSpeed(float speed);  // radians a second
    // The transform glides between the physics steps instead of jumping with them.
    bool IsInterpolated() const { return interpolated; }
    void SetInterpolated(bool on) { interpolated = on; }
    // Keeps a fast body from passing through things within one physics step.
    void SetContinuous(bool on) { continuous = on; }

    Vector3 Velocity() const;
    void SetVelocity(Vector3 velocity);
    Vector3 AngularVelocity() const;  // radians a second about the world's axes
    void SetAngularVelocity(Vector3 velocity);
    Vector3 VelocityAt(Vector3 point) const;

    // The centre of mass, in metres along the object's own directions. It follows from the colliders until it is set.
    Vector3 CenterOfMass() const;
    Vector3 WorldCenterOfMass() const;
    void SetCenterOfMass(Vector3 center);
    void ResetCenterOfMass();

    // The pose after the last physics step; an interpolated transform lags behind this.
    Vector3 Position() const;
    Quaternion Rotation() const;
    // A kinematic body moves there during the next physics step and pushes what is in its way. Other bodies jump there.
    void MoveTo(Vector3 position);
    void TurnTo(Quaternion rotation);
    void Turn(Quaternion by);  // about the axes of the world; several turns between two physics steps add up
    // Lets a kinematic body that is set from place to place push aside what it drives into, as if it moved at this
    // speed.
    void SetPushingVelocity(Vector3 velocity);
    // The same for a body that also carries what lies on it, such as a train.
    void SetCarryingVelocity(Vector3 velocity, Vector3 angularVelocity);

    // Forces add up until the next physics step. They do nothing on a kinematic body.
    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vector3 force, Vector3 point, ForceMode mode = ForceMode::Force);
    void AddRelativeForce(Vector3 force, ForceMode mode = ForceMode::Force);  // in the object's own directions
    void AddTorque(Vector3 torque, ForceMode mode = ForceMode::Force);
    void AddRelativeTorque(Vector3 torque, ForceMode mode = ForceMode::Force);
    // Pushes away from the centre, less with the distance and not at all beyond the radius (0: everywhere alike).
    // `lift` sets the centre that much lower, so that things fly up.
    void AddExplosionForce(float force, Vector3 center, float radius, float lift = 0,
                           ForceMode mode = ForceMode::Force);

    // Limits the trigger notices of the body's object to touches with this transform and what is below it; null: no
    // limit. In a crowd, nearly every touch is with somebody who doesn't matter.
    void SetInterest(Transform* newInterest) { interest = newInterest; }

    void Sleep();
    void WakeUp();
    bool IsSleeping() const;
    // Whether so many other bodies lie in the same place that this one passes through some of them.
    bool IsInHeap() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class Collider;
    friend class Joint;
    friend class PhysicsWorld;
    friend class Rope;
    friend class Wheel;
    struct Native;

    btRigidBody* Ready() const;
    void ApplyMass();

    float mass = 1;
    float drag = 0;
    float angularDrag = 0.05f;
    float maxAngularSpeed = 7;
    int frozenAxes = Freeze::None;
    bool gravity = true;
    bool kinematic = false;
    bool interpolated = false;
    bool continuous = false;
    bool ownCenter = false;
    Vector3 center;
    Ref<Transform> interest;
    detail::NotCopied<std::unique_ptr<Native>> native;
};

}  // namespace engine
