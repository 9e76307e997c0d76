#include "engine/physics/Joint.h"

#include <cstring>

#include "engine/physics/CharacterJoint.h"
#include "engine/physics/ConfigurableJoint.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/Native.h"
#include "engine/physics/SpringJoint.h"
#include "engine/physics/Tie.h"

namespace engine {

using detail::TieAxis;
using detail::TieSettings;
using detail::ToBullet;

struct Joint::Native {
    explicit Native(PhysicsWorld& physics) : physics(physics) {}

    PhysicsWorld& physics;
    Ref<Body> own;
    std::unique_ptr<detail::Tie> tie;
    btJointFeedback feedback{};
    bool partnersCollide = false;
};

Joint::Joint() = default;
Joint::Joint(const Joint& original) = default;
Joint::~Joint() = default;

void Joint::Connect(Body* other) {
    connectedBody = other;
    toWorld = !other;
    hasRest = false;
    if (gameObject.ActiveInHierarchy()) TakeRest();
    if (native) LetGo();
}

void Joint::TakeRest() {
    const Body* partner = connectedBody.Get();
    rest = partner ? Inverse(partner->transform.GetPose()) * transform.GetPose() : transform.GetPose();
    restScale = partner ? partner->transform.LossyScale() : Vector3::One;
    hasRest = true;
    if (!autoConnectedAnchor) return;
    const Vector3 point = transform.TransformPoint(anchor);
    connectedAnchor = partner ? partner->transform.InverseTransformPoint(point) : point;
}

// A place on a body whose scale has changed.
static Vector3 Scaled(Vector3 place, Vector3 before, Vector3 now) {
    for (int i = 0; i < 3; ++i) place[i] *= before[i] == 0 ? 1 : now[i] / before[i];
    return place;
}

Pose Joint::Rest() const {
    const Vector3 scale = connectedBody ? connectedBody->transform.LossyScale() : Vector3::One;
    return {Scaled(rest.position, restScale, scale), rest.rotation};
}

void Joint::SetRest(const Pose& pose) {
    TakeRest();
    rest = pose;
}

void Joint::OnEnable() {
    // A copy, or an object that was moved while the joint was disabled, is held where it is now.
    if (!hasRest || toWorld) TakeRest();
    native = std::make_unique<Native>(Physics());
    native->physics.native->joints.push_back(this);
}

void Joint::OnDisable() {
    LetGo();
    std::erase(native->physics.native->joints, this);
    native.reset();
}

const detail::Tie* Joint::GetTie() const { return native ? native->tie.get() : nullptr; }

void Joint::LetGo() {
    if (!native->tie) return;
    btRigidBody &first = native->tie->getRigidBodyA(), &second = native->tie->getRigidBodyB();
    PhysicsWorld::Native& physics = *native->physics.native;
    physics.dynamics.removeConstraint(native->tie.get());
    native->tie.reset();
    first.activate();
    second.activate();
    if (!native->partnersCollide) physics.FilterAgain(second);
}

void Joint::Forget(const btRigidBody& removed) {
    if (native->tie && (&native->tie->getRigidBodyA() == &removed || &native->tie->getRigidBodyB() == &removed))
        LetGo();
}

void Joint::Prepare() {
    // A town has hundreds of closed doors, so a joint whose bodies sleep looks for changes only every few steps.
    constexpr int pause = 5;
    if (native->tie && native->tie->Sleeps() && (native->physics.native->steps + Id()) % pause != 0) return;
    if (!native->own) native->own = GetComponent<Body>();
    Body *own = native->own.Get(), *partner = connectedBody.Get();
    if (!own || !own->native || own == partner || (!toWorld && (!partner || !partner->native))) return LetGo();
    // A joint can't pull kinematic bodies, such as the limbs of an actor who stands.
    if (own->IsKinematic() && (!partner || partner->IsKinematic())) return LetGo();
    PhysicsWorld::Native& physics = *native->physics.native;
    for (Body* body : {own, partner})
        if (body) physics.CatchUp(*body);
    btRigidBody& second = own->native->rigid;
    btRigidBody& first = partner ? partner->native->rigid : btTypedConstraint::getFixedBody();
    const bool collide = partnersCollide || !partner;
    if (native->tie && (&native->tie->getRigidBodyA() != &first || native->partnersCollide != collide)) LetGo();
    const bool isNew = !native->tie;
    if (isNew) {
        native->tie = std::make_unique<detail::Tie>(first, second);
        native->tie->setJointFeedback(&native->feedback);
        native->partnersCollide = collide;
        physics.dynamics.addConstraint(native->tie.get(), !collide);
        if (!collide)
            physics.broadphase.getOverlappingPairCache()->removeOverlappingPair(
                first.getBroadphaseHandle(), second.getBroadphaseHandle(), &physics.dispatcher);
    }

    TieSettings settings;
    Describe(settings);
    detail::Tie& tie = *native->tie;
    settings.anchor = anchor;
    settings.axis = axis;
    if (!autoConnectedAnchor) settings.connectedAnchor = connectedAnchor;
    const bool isSame = !isNew && std::memcmp(&settings, &tie.settings, sizeof settings) == 0;
    if (isSame && !second.isActive() && (!partner || !first.isActive()) && !tie.IsTurning()) return;

    // The first axis of the joint is `axis`; the second lies as near to the secondary axis as it can.
    const Vector3 x = axis.SqrLength() > 0 ? axis.Normalized() : Vector3::Right;
    Vector3 y = Vector3::ProjectOnPlane(SecondaryAxis(), x).Normalized();
    if (y.SqrLength() == 0)
        y = Vector3::ProjectOnPlane(std::abs(x.y) < 0.9f ? Vector3::Up : Vector3::Right, x).Normalized();
    const Quaternion axes = Quaternion::LookRotation(Vector3::Cross(x, y), y);

    const Vector3 place = Vector3::Scale(anchor, transform.LossyScale());
    const Vector3 partnerScale = partner ? partner->transform.LossyScale() : Vector3::One;
    if (autoConnectedAnchor) {
        const Vector3 seen = Scaled(rest.position, restScale, partnerScale) + rest.rotation * place;
        for (int i = 0; i < 3; ++i) connectedAnchor[i] = partnerScale[i] == 0 ? 0 : seen[i] / partnerScale[i];
    }
    const Pose partnerPlace{Vector3::Scale(connectedAnchor, partnerScale), rest.rotation * axes};
    const btTransform secondFrame = ToBullet(own->native->frameBack * Pose{place, axes});
    const btTransform firstFrame = ToBullet(partner ? partner->native->frameBack * partnerPlace : partnerPlace);
    // Scales cause rounding errors, which are no reason to wake the bodies.
    auto same = [](const btTransform& a, const btTransform& b) {
        float change = (a.getOrigin() - b.getOrigin()).length2();
        for (int row = 0; row < 3; ++row) change += (a.getBasis()[row] - b.getBasis()[row]).length2();
        return change < 1e-8f;
    };
    if (isSame && same(firstFrame, tie.firstFrame) && same(secondFrame, tie.secondFrame)) {
        // A body that turns slowly would fall asleep on its way. One that sleeps must follow a kinematic partner.
        const auto moves = [](const btRigidBody& body) { return body.isKinematicObject() && body.isActive(); };
        if (tie.IsTurning() || moves(first)) second.activate();
        if (moves(second)) first.activate();
        return;
    }
    tie.settings = settings;
    tie.firstFrame = firstFrame;
    tie.secondFrame = secondFrame;
    first.activate();
    second.activate();
}

void Joint::BreakOverloaded(const std::vector<Joint*>& joints) {
    struct Broken {
        Ref<Joint> joint;
        float force;
    };
    std::vector<Broken> broken;
    for (Joint* joint : joints) {
        if (joint->breakForce == INFINITY && joint->breakTorque == INFINITY) continue;
        const detail::Tie* tie = joint->GetTie();
        if (!tie) continue;
        const btVector3& force = joint->native->feedback.m_appliedForceBodyB;
        const btVector3 torque = joint->native->feedback.m_appliedTorqueBodyB - tie->SecondArm().cross(force);
        if (force.length() > joint->breakForce || torque.length() > joint->breakTorque)
            broken.push_back({Ref<Joint>(joint), force.length()});
    }
    for (const Broken& each : broken) {
        if (!each.joint) continue;
        each.joint->LetGo();
        each.joint->gameObject.Notify(Hook::OnJointBreak,
                                      [&](Component& component) { component.OnJointBreak(each.force); });
        if (each.joint) DestroyNow(*each.joint);
    }
}

// --- Kinds of joints ---

namespace {

constexpr float widest = 170;  // degrees; an axis whose limits are both this wide or wider turns freely

TieAxis Between(float lowDegrees, float highDegrees) {
    TieAxis axis;
    if (lowDegrees <= -widest && highDegrees >= widest) return axis;
    axis.low = std::min(lowDegrees, highDegrees) * DegreesToRadians;
    axis.high = std::max(lowDegrees, highDegrees) * DegreesToRadians;
    return axis;
}

void LockAll(TieAxis (&axes)[3]) {
    for (TieAxis& axis : axes) axis.Lock();
}

}  // namespace

void FixedJoint::Describe(TieSettings& settings) const {
    LockAll(settings.linear);
    LockAll(settings.angular);
}

void HingeJoint::Describe(TieSettings& settings) const {
    LockAll(settings.linear);
    LockAll(settings.angular);
    TieAxis& turn = settings.angular[0];
    turn = useLimits ? Between(limits.min, limits.max) : TieAxis{};
    turn.bounce = limits.bounciness;
    if (useMotor) {
        turn.motorSpeed = motor.targetVelocity * DegreesToRadians;
        turn.motorForce = motor.force;
    }
    if (useSpring) {
        turn.spring = spring.spring;
        turn.damper = spring.damper;
        turn.target = spring.targetPosition * DegreesToRadians;
    }
}

float HingeJoint::Angle() const {
    const detail::Tie* tie = GetTie();
    return tie ? tie->Angles().x() * RadiansToDegrees : 0;
}

void CharacterJoint::Describe(TieSettings& settings) const {
    LockAll(settings.linear);
    settings.angular[0] = Between(lowTwistLimit, highTwistLimit);
    settings.angular[1] = Between(-swing1Limit, swing1Limit);
    settings.angular[2] = Between(-swing2Limit, swing2Limit);
    if (projection) settings.firmness = 0.8f;
}

void ConfigurableJoint::Describe(TieSettings& settings) const {
    const JointMotion linear[] = {xMotion, yMotion, zMotion},
                      angular[] = {angularXMotion, angularYMotion, angularZMotion};
    const TieAxis turns[] = {Between(lowAngularXLimit, highAngularXLimit), Between(-angularYLimit, angularYLimit),
                             Between(-angularZLimit, angularZLimit)};
    for (int i = 0; i < 3; ++i) {
        TieAxis& way = settings.linear[i];
        if (linear[i] == JointMotion::Locked) way.Lock();
        if (linear[i] == JointMotion::Limited) {
            way.low = -linearLimit;
            way.high = linearLimit;
            way.limitSpring = linearLimitSpring;
            way.limitDamper = linearLimitDamper;
        }
        TieAxis& turn = settings.angular[i];
        if (angular[i] == JointMotion::Locked) turn.Lock();
        if (angular[i] == JointMotion::Limited) {
            turn = turns[i];
            turn.limitSpring = angularLimitSpring;
            turn.limitDamper = angularLimitDamper;
        }
    }
}

void SpringJoint::Describe(TieSettings& settings) const {
    settings.distance.low = std::min(minDistance, maxDistance);
    settings.distance.high = maxDistance;
    settings.distance.limitSpring = spring;
    settings.distance.limitDamper = damper;
}

}  // namespace engine
