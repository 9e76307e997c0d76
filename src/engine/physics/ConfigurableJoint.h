#pragma once

#include "engine/physics/Joint.h"

namespace engine {

enum class JointMotion { Locked, Limited, Free };

// A joint whose six ways of moving are each locked, limited or free. X is the axis, Y the secondary axis.
class ConfigurableJoint : public Joint {
public:
    Vector3 secondaryAxis = Vector3::Up;
    JointMotion xMotion = JointMotion::Free, yMotion = JointMotion::Free, zMotion = JointMotion::Free;
    JointMotion angularXMotion = JointMotion::Free, angularYMotion = JointMotion::Free,
                angularZMotion = JointMotion::Free;

    float linearLimit = 0;                               // metres to both sides
    float linearLimitSpring = 0, linearLimitDamper = 0;  // spring 0: the limit is hard
    float lowAngularXLimit = 0, highAngularXLimit = 0;   // degrees
    float angularYLimit = 0, angularZLimit = 0;          // degrees to both sides
    float angularLimitSpring = 0, angularLimitDamper = 0;

protected:
    void Describe(detail::TieSettings& settings) const override;
    Vector3 SecondaryAxis() const override { return secondaryAxis; }
};

}  // namespace engine
