#include "engine/physics/Body.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Native.h"

namespace engine {

using detail::FromBullet;
using detail::ToBullet;

Body::Body() = default;
Body::Body(const Body& original) = default;
Body::~Body() = default;

// The rigid body with its shape and pose up to date, or null while this is switched off.
btRigidBody* Body::Ready() const {
    if (!native) return nullptr;
    native->physics.SyncTransforms();
    native->physics.native->CatchUp(*const_cast<Body*>(this));
    return &native->rigid;
}

void Body::SetMass(float kilograms) {
    mass = std::max(kilograms, 1e-4f);
    if (native) ApplyMass();
}

void Body::SetDrag(float newDrag) { drag = std::max(newDrag, 0.0f); }
void Body::SetAngularDrag(float newDrag) { angularDrag = std::max(newDrag, 0.0f); }
void Body::SetMaxAngularSpeed(float speed) { maxAngularSpeed = std::max(speed, 0.0f); }

void Body::SetUsesGravity(bool on) {
    if (gravity == on) return;
    gravity = on;
    if (!native) return;
    ApplyMass();
    WakeUp();
}

void Body::SetKinematic(bool on) {
    if (kinematic == on) return;
    kinematic = on;
    if (native) native->physics.native->KindChanged(*this);
}

void Body::SetFrozenAxes(int axes) {
    if (frozenAxes == axes) return;
    frozenAxes = axes;
    if (!native) return;
    ApplyMass();
    WakeUp();
}

void Body::ApplyMass() {
    btRigidBody& rigid = native->rigid;
    rigid.setMassProps(kinematic ? 0 : mass, kinematic ? btVector3(0, 0, 0) : native->inertia * mass);
    rigid.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK |
                            (kinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0));
    auto free = [this](int axis) { return btScalar(frozenAxes & axis ? 0 : 1); };
    rigid.setLinearFactor({free(Freeze::PositionX), free(Freeze::PositionY), free(Freeze::PositionZ)});
    rigid.setAngularFactor({free(Freeze::RotationX), free(Freeze::RotationY), free(Freeze::RotationZ)});
    rigid.setLinearVelocity(rigid.getLinearVelocity() * rigid.getLinearFactor());
    rigid.setAngularVelocity(rigid.getAngularVelocity() * rigid.getAngularFactor());
    rigid.setGravity(gravity ? ToBullet(native->physics.gravity) : btVector3(0, 0, 0));
    rigid.updateInertiaTensor();
}

// --- Motion ---

// Velocities don't depend on shapes and places, so nothing has to be brought up to date for them.

Vector3 Body::Velocity() const { return native ? FromBullet(native->rigid.getLinearVelocity()) : Vector3::Zero; }

void Body::SetVelocity(Vector3 velocity) {
    if (!native || kinematic || !velocity.IsFinite()) return;
    btRigidBody& rigid = native->rigid;
    rigid.setLinearVelocity(ToBullet(velocity) * rigid.getLinearFactor());
    if (velocity.SqrLength() > 0) rigid.activate();
}

void Body::SetPushingVelocity(Vector3 velocity) {
    if (native && kinematic && velocity.IsFinite()) native->pushing = ToBullet(velocity);
}

void Body::SetCarryingVelocity(Vector3 velocity, Vector3 angularVelocity) {
    if (!native || !kinematic || !velocity.IsFinite() || !angularVelocity.IsFinite()) return;
    native->rigid.setLinearVelocity(ToBullet(velocity));
    native->rigid.setAngularVelocity(ToBullet(angularVelocity));
}

Vector3 Body::AngularVelocity() const {
    return native ? FromBullet(native->rigid.getAngularVelocity()) : Vector3::Zero;
}

void Body::SetAngularVelocity(Vector3 velocity) {
    if (!native || kinematic || !velocity.IsFinite()) return;
    btRigidBody& rigid = native->rigid;
    rigid.setAngularVelocity(ToBullet(Vector3::ClampLength(velocity, maxAngularSpeed)) * rigid.getAngularFactor());
    if (velocity.SqrLength() > 0) rigid.activate();
}

Vector3 Body::VelocityAt(Vector3 point) const {
    const btRigidBody* rigid = Ready();
    return rigid ? FromBullet(rigid->getVelocityInLocalPoint(ToBullet(point) - rigid->getCenterOfMassPosition()))
                 : Vector3::Zero;
}

Vector3 Body::CenterOfMass() const {
    if (ownCenter || !Ready()) return center;
    const Vector3 scale = native->scale, place = native->center;
    auto divide = [](float value, float by) { return by == 0 ? 0 : value / by; };
    return {divide(place.x, scale.x), divide(place.y, scale.y), divide(place.z, scale.z)};
}

Vector3 Body::WorldCenterOfMass() const {
    const btRigidBody* rigid = Ready();
    return rigid ? FromBullet(rigid->getCenterOfMassPosition()) : transform.TransformPoint(center);
}

void Body::SetCenterOfMass(Vector3 newCenter) {
    if (ownCenter && center == newCenter) return;
    ownCenter = true;
    center = newCenter;
    if (native) native->physics.native->bodies.Add(*this, native->pendingSlot);
}

void Body::ResetCenterOfMass() {
    if (!ownCenter) return;
    ownCenter = false;
    center = {};
    if (native) native->physics.native->bodies.Add(*this, native->pendingSlot);
}

Vector3 Body::Position() const { return Ready() ? native->ObjectPose().position : transform.Position(); }
Quaternion Body::Rotation() const { return Ready() ? native->ObjectPose().rotation : transform.Rotation(); }

void Body::MoveTo(Vector3 position) {
    if (!position.IsFinite()) return;
    if (Ready() && kinematic)
        native->physics.native->StartMoving(*this).position = position;
    else
        transform.SetPosition(position);
}

void Body::TurnTo(Quaternion rotation) {
    if (!Ready()) return transform.SetRotation(rotation);
    rotation = rotation.Normalized();
    PhysicsWorld::Native& physics = *native->physics.native;
    if (kinematic) {
        physics.StartMoving(*this).rotation = rotation;
        return;
    }
    // Writes only the rotation: an interpolated transform lags behind the body, and its position would set the body
    // back.
    native->previous.rotation = native->current.rotation = rotation;
    native->rigid.setWorldTransform(ToBullet(native->current * native->frame));
    native->rigid.updateInertiaTensor();
    native->rigid.activate(true);
    physics.WritePose(*this, {transform.Position(), rotation});
    physics.MoveFollowers(*this);
}

void Body::Turn(Quaternion by) {
    const bool waits = kinematic && Ready();  // a kinematic body turns in the next physics step
    TurnTo(by * (waits ? native->physics.native->StartMoving(*this).rotation : Rotation()));
}

// --- Forces ---

void Body::AddForce(Vector3 force, ForceMode mode) {
    btRigidBody* rigid = Ready();
    if (!rigid || kinematic || !force.IsFinite() || force.SqrLength() == 0) return;
    const btVector3 push = ToBullet(force);
    switch (mode) {
        case ForceMode::Force: rigid->applyCentralForce(push); break;
        case ForceMode::Acceleration: rigid->applyCentralForce(push * mass); break;
        case ForceMode::Impulse: rigid->applyCentralImpulse(push); break;
        case ForceMode::VelocityChange: rigid->applyCentralImpulse(push * mass); break;
    }
    rigid->activate();
}

void Body::AddForceAt(Vector3 force, Vector3 point, ForceMode mode) {
    if (!point.IsFinite()) return;
    AddForce(force, mode);
    // Modes that ignore the mass also turn every mass alike.
    const bool massless = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
    const Vector3 torque = Vector3::Cross(point - WorldCenterOfMass(), force) * (massless ? mass : 1);
    AddTorque(torque,
              mode == ForceMode::Force || mode == ForceMode::Acceleration ? ForceMode::Force : ForceMode::Impulse);
}

void Body::AddRelativeForce(Vector3 force, ForceMode mode) { AddForce(Rotation() * force, mode); }

void Body::AddTorque(Vector3 torque, ForceMode mode) {
    btRigidBody* rigid = Ready();
    if (!rigid || kinematic || !torque.IsFinite() || torque.SqrLength() == 0) return;
    btVector3 turn = ToBullet(torque);
    if (mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange)
        turn = rigid->getInvInertiaTensorWorld().inverse() * turn;
    if (mode == ForceMode::Force || mode == ForceMode::Acceleration)
        rigid->applyTorque(turn);
    else
        rigid->applyTorqueImpulse(turn);
    rigid->activate();
}

void Body::AddRelativeTorque(Vector3 torque, ForceMode mode) { AddTorque(Rotation() * torque, mode); }

void Body::AddExplosionForce(float force, Vector3 explosion, float radius, float lift, ForceMode mode) {
    if (!Ready() || kinematic) return;
    // The distance is measured to the body's surface, where the push also acts.
    Vector3 surface = WorldCenterOfMass();
    float nearest = (surface - explosion).SqrLength();
    for (const Collider* collider : native->colliders) {
        const Vector3 point = collider->ClosestPoint(explosion);
        if ((point - explosion).SqrLength() >= nearest) continue;
        nearest = (point - explosion).SqrLength();
        surface = point;
    }
    const float distance = std::sqrt(nearest);
    if (radius > 0 && distance >= radius) return;
    const float strength = radius > 0 ? force * (1 - distance / radius) : force;
    Vector3 way = (WorldCenterOfMass() - explosion + Vector3(0, lift)).Normalized();
    if (way.SqrLength() == 0) way = Vector3::Up;
    AddForceAt(way * strength, distance > 0 ? surface : WorldCenterOfMass(), mode);
}

// --- Sleep ---

void Body::Sleep() {
    btRigidBody* rigid = Ready();
    if (!rigid || kinematic) return;
    if (rigid->getNumConstraintRefs() > 0) {
        // Tied bodies, such as limbs, can only fall asleep together, in the next step, and with all that lies against
        // them. Bullet would wake a single one and let it wait anew.
        if (rigid->isActive()) rigid->setActivationState(WANTS_DEACTIVATION);
        rigid->setDeactivationTime(2 * gDeactivationTime);  // otherwise ContactEnded would wake it
        return;
    }
    rigid->clearForces();
    rigid->setLinearVelocity({0, 0, 0});
    rigid->setAngularVelocity({0, 0, 0});
    rigid->forceActivationState(ISLAND_SLEEPING);
}

void Body::WakeUp() {
    if (btRigidBody* rigid = Ready()) rigid->activate(true);
}

bool Body::IsSleeping() const {
    const btRigidBody* rigid = Ready();
    return !rigid || !rigid->isActive();
}

bool Body::IsInHeap() const {
    const btBroadphaseProxy* proxy = native ? native->rigid.getBroadphaseHandle() : nullptr;
    return proxy && detail::Broadphase::IsInHeap(*proxy);
}

// --- Hooks ---

void Body::OnEnable() { Physics().native->Add(*this); }
void Body::OnDisable() { native->physics.native->Remove(*this); }
void Body::OnParentChanged() {
    if (native) native->physics.native->FindNested(*this);
}

}  // namespace engine
