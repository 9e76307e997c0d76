#pragma once

#include "engine/physics/FixedJoint.h"

namespace game {

// The common part of rails and welds: joins two bodies so stiffly that they move as one.
class StiffTie : public Component {
public:
    Ref<Body> firstRb, secondRb;  // as the player has chosen them
    Ref<FixedJoint> joint;        // between the bodies that hold the two ends now, see StiffTie.cpp

    // Returns the joint if it lies between the chosen bodies; null while limbs or upright bodies hold them instead.
    FixedJoint* DirectJoint() const;

    // Keeps what is tied to `moved` where it is now. Call it after `moved` was put elsewhere: otherwise the joints
    // fling the other things after it.
    static void JoinAnew(const Transform& moved);

    void PhysicsStep() override;
};

}  // namespace game
