#include "engine/physics/Tie.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Native.h"

namespace engine::detail {

Tie::Tie(btRigidBody& first, btRigidBody& second)
    : btTypedConstraint(MAX_CONSTRAINT_TYPE, first, second),
      firstFrame(btTransform::getIdentity()),
      secondFrame(btTransform::getIdentity()) {}

btVector3 Tie::Angles() const {
    const btQuaternion first = (m_rbA.getWorldTransform() * firstFrame).getRotation(),
                       second = (m_rbB.getWorldTransform() * secondFrame).getRotation();
    btQuaternion turn = first.inverse() * second;
    if (turn.w() < 0) turn = -turn;
    // The turn is a twist about x, followed by a swing about an axis across it.
    btQuaternion twist(turn.x(), 0, 0, turn.w());
    if (twist.length2() < 1e-12f) twist = btQuaternion::getIdentity();
    twist.normalize();
    btQuaternion swing = turn * twist.inverse();
    if (swing.w() < 0) swing = -swing;
    const btVector3 across(0, swing.y(), swing.z());
    const float sine = across.length();
    const float swung = sine < 1e-6f ? 2 : 2 * std::atan2(sine, swing.w()) / sine;
    return {2 * std::atan2(twist.x(), twist.w()), across.y() * swung, across.z() * swung};
}

bool Tie::IsTurning() const {
    if ((m_rbB.getAngularVelocity() - m_rbA.getAngularVelocity()).length2() < 0.02f * 0.02f) return false;
    return std::any_of(std::begin(settings.angular), std::end(settings.angular),
                       [](const TieAxis& axis) { return axis.motorForce > 0 || axis.spring > 0; });
}

bool Tie::Sleeps() const {
    const auto sleeps = [](const btRigidBody& body) { return !body.isActive() && !body.isKinematicObject(); };
    return sleeps(m_rbB) && (m_rbA.isStaticObject() || sleeps(m_rbA));
}

// The speed of the second body against the first, including what this step's forces will add.
float Tie::SpeedAlong(const btVector3& direction, bool angular) const {
    auto speed = [&](const btRigidBody& body, const btVector3& arm) {
        const btVector3 turning =
            body.getAngularVelocity() + body.getInvInertiaTensorWorld() * body.getTotalTorque() * seconds;
        if (angular) return turning.dot(direction);
        const btVector3 velocity = body.getLinearVelocity() + body.getTotalForce() * body.getInvMass() * seconds;
        return (velocity + turning.cross(arm)).dot(direction);
    };
    return speed(m_rbB, secondArm) - speed(m_rbA, firstArm);
}

float Tie::MassAlong(const btVector3& direction, bool angular) const {
    auto lightness = [&](const btRigidBody& body, const btVector3& arm) {
        const btVector3 turn = angular ? direction : arm.cross(direction);
        return (angular ? 0 : body.getInvMass()) + (body.getInvInertiaTensorWorld() * turn).dot(turn);
    };
    return 1 / std::max(lightness(m_rbA, firstArm) + lightness(m_rbB, secondArm), 1e-9f);
}

// The impulse is worked out here, as if the spring acted throughout the step, which keeps stiff springs calm. The row's
// limits make the solver apply exactly that.
void Tie::AddSpring(float spring, float damper, float away, const btVector3& direction, bool angular) {
    const float resistance = seconds * (seconds * spring + damper);
    const float push = -seconds * spring * away - resistance * SpeedAlong(direction, angular);
    const float impulse = push / (1 + resistance / MassAlong(direction, angular));
    rows.push_back({direction, angular, 0, impulse, impulse});
}

void Tie::AddRows(const TieAxis& axis, float place, const btVector3& direction, bool angular) {
    const float perSecond = 1 / seconds;
    if (axis.low == axis.high && axis.limitSpring == 0) {
        // Metres or radians a second. Limbs that whirl are torn from their joints. Pulled back faster than this, they
        // would whirl ever faster.
        constexpr float fastest = 20;
        const float speed = std::clamp((axis.low - place) * PerStep(settings.firmness) * perSecond, -fastest, fastest);
        rows.push_back({direction, angular, speed, -INFINITY, INFINITY});
    } else if (axis.low <= axis.high) {
        const bool atLow = place - axis.low < axis.high - place;
        const float away = place - (atLow ? axis.low : axis.high), beyond = atLow ? -away : away;
        if (axis.limitSpring > 0) {
            if (beyond > 0) AddSpring(axis.limitSpring, axis.limitDamper, away, direction, angular);
        } else {
            // A body that hasn't reached the limit may go just that far within the step.
            const float firmness = PerStep(angular ? std::min(settings.firmness, 0.3f) : settings.firmness);
            float speed = -away * perSecond * (beyond > 0 ? firmness : 1);
            const float hitting = SpeedAlong(direction, angular);
            if (axis.bounce > 0 && beyond > 0 && (atLow ? hitting < 0 : hitting > 0)) speed = -hitting * axis.bounce;
            rows.push_back({direction, angular, speed, atLow ? 0 : -INFINITY, atLow ? INFINITY : 0});
        }
    }
    if (axis.motorForce > 0) {
        const float most = axis.motorForce * seconds;
        rows.push_back({direction, angular, axis.motorSpeed, -most, most});
    } else if (axis.spring > 0 || axis.damper > 0) {
        AddSpring(axis.spring, axis.damper, place - axis.target, direction, angular);
    }
}

void Tie::getInfo1(btConstraintInfo1* info) {
    seconds = Time().PhysicsStep();  // slow motion changes it
    rows.clear();
    const btTransform first = m_rbA.getWorldTransform() * firstFrame, second = m_rbB.getWorldTransform() * secondFrame;
    firstArm = first.getOrigin() - m_rbA.getCenterOfMassPosition();
    secondArm = second.getOrigin() - m_rbB.getCenterOfMassPosition();
    const btVector3 offset = second.getOrigin() - first.getOrigin();

    for (int i = 0; i < 3; ++i) {
        const btVector3 direction = first.getBasis().getColumn(i);
        AddRows(settings.linear[i], offset.dot(direction), direction, false);
    }
    if (!settings.distance.IsFree()) {
        const float apart = offset.length();
        AddRows(settings.distance, apart, apart > 1e-5f ? offset / apart : btVector3(0, 1, 0), false);
    }

    const TieAxis* angular = settings.angular;
    const btVector3 angles = Angles();
    // The twist is corrected about the middle between both bodies' axes. About one of them, the correction would also
    // swing the limb to the side, and limbs at their limits would never come to rest.
    const btVector3 middle = first.getBasis().getColumn(0) + second.getBasis().getColumn(0);
    AddRows(angular[0], angles.x(), middle * (2 / std::max(middle.length2(), 0.2f)), true);
    const btVector3 y = first.getBasis().getColumn(1), z = first.getBasis().getColumn(2);
    if (angular[1].IsLimited() && angular[2].IsLimited()) {
        // Both limits together bound an oval cone.
        const float swung = std::hypot(angles.y(), angles.z());
        const btVector3 way = swung > 1e-5f ? btVector3(0, angles.y(), angles.z()) / swung : btVector3(0, 1, 0);
        TieAxis cone = angular[1];
        cone.high = 1 / std::max(std::hypot(way.y() / angular[1].high, way.z() / angular[2].high), 1e-5f);
        cone.low = -cone.high;
        AddRows(cone, swung, y * way.y() + z * way.z(), true);
    } else {
        AddRows(angular[1], angles.y(), y, true);
        AddRows(angular[2], angles.z(), z, true);
    }
    info->m_numConstraintRows = int(rows.size());
    info->nub = 0;
}

void Tie::getInfo2(btConstraintInfo2* info) {
    auto write = [](btScalar* to, const btVector3& v) {
        for (int i = 0; i < 3; ++i) to[i] = v[i];
    };
    for (size_t i = 0; i < rows.size(); ++i) {
        const Row& row = rows[i];
        const size_t at = i * info->rowskip;
        if (!row.angular) {
            write(info->m_J1linearAxis + at, -row.direction);
            write(info->m_J2linearAxis + at, row.direction);
        }
        write(info->m_J1angularAxis + at, -(row.angular ? row.direction : firstArm.cross(row.direction)));
        write(info->m_J2angularAxis + at, row.angular ? row.direction : secondArm.cross(row.direction));
        info->m_constraintError[at] = row.speed;
        info->m_lowerLimit[at] = row.low;
        info->m_upperLimit[at] = row.high;
    }
}

}  // namespace engine::detail
