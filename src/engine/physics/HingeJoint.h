#pragma once

#include "engine/physics/Joint.h"

namespace engine {

// Lets a body turn about the axis, like a door.
class HingeJoint : public Joint {
public:
    struct Limits {
        float min = 0, max = 0;  // degrees
        float bounciness = 0;
    };
    struct Motor {
        float targetVelocity = 0;  // degrees a second
        float force = 0;           // the greatest torque, newton metres
    };

    bool useLimits = false;
    Limits limits;
    bool useSpring = false;
    JointSpring spring;
    bool useMotor = false;  // has priority over the spring
    Motor motor;

    float Angle() const;  // degrees from straight, -180 to 180

protected:
    void Describe(detail::TieSettings& settings) const override;
};

}  // namespace engine
