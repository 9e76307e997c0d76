#pragma once

#include <btBulletDynamicsCommon.h>

#include <vector>

#include "engine/math/Quaternion.h"

namespace engine::detail {

// One way in which two bodies can move against each other. Places are metres or radians.
struct TieAxis {
    float low = 1, high = 0;  // low above high: free; equal: locked
    float bounce = 0;
    float limitSpring = 0, limitDamper = 0;  // spring 0: hard limits
    float spring = 0, damper = 0, target = 0;
    float motorSpeed = 0, motorForce = 0;

    void Lock() { low = high = 0; }
    bool IsFree() const { return low > high; }
    bool IsLimited() const { return low < high; }
};

// The settings of a tie, for all kinds of joints and ropes. They can be compared to notice changes.
struct TieSettings {
    Vector3 anchor, axis, connectedAnchor;  // as set on the joint
    TieAxis linear[3];                      // moves of the second body's anchor, along the first one's axes
    TieAxis angular[3];                     // the twist about x, and the swing about y and z
    TieAxis distance;                       // between the anchors
    float firmness = 0.3f;                  // the part of an error that is put right in a usual step
};

// The constraint by which Bullet holds a joint or rope. The first body is the partner, or the world; the second turns
// and moves against it.
class Tie : public btTypedConstraint {
public:
    Tie(btRigidBody& first, btRigidBody& second);

    TieSettings settings;
    btTransform firstFrame, secondFrame;  // anchor and axes, within the bodies

    btVector3 SecondArm() const { return secondArm; }
    // The present angles between the bodies: the twist, and the swing as a vector about y and z. Radians.
    btVector3 Angles() const;
    // Whether a motor or spring is turning them, however slowly.
    bool IsTurning() const;
    // Whether neither body can move before something wakes it, as with nearly all doors of a town.
    bool Sleeps() const;

    void getInfo1(btConstraintInfo1* info) override;
    void getInfo2(btConstraintInfo2* info) override;
    void setParam(int, btScalar, int) override {}
    btScalar getParam(int, int) const override { return 0; }

private:
    // A row for the solver: the velocity that is wanted along a direction, and the range of the impulse that may cause
    // it.
    struct Row {
        btVector3 direction;
        bool angular;
        float speed, low, high;
    };

    void AddRows(const TieAxis& axis, float place, const btVector3& direction, bool angular);
    void AddSpring(float spring, float damper, float away, const btVector3& direction, bool angular);
    float SpeedAlong(const btVector3& direction, bool angular) const;
    float MassAlong(const btVector3& direction, bool angular) const;

    std::vector<Row> rows;
    btVector3 firstArm, secondArm;  // from the centres of mass to the anchors
    float seconds = 0.02f;          // length of this physics step
};

}  // namespace engine::detail
