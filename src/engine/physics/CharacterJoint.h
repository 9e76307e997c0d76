#pragma once

#include "engine/physics/Joint.h"

namespace engine {

// A joint of a limb: it twists about the axis and swings to both sides of the other two.
class CharacterJoint : public Joint {
public:
    Vector3 swingAxis = Vector3::Up;                 // of the first swing, in the object's own directions
    float lowTwistLimit = -20, highTwistLimit = 70;  // degrees
    float swing1Limit = 40, swing2Limit = 40;        // degrees to both sides
    bool projection = false;                         // pulls limbs that were torn apart back together at once

protected:
    void Describe(detail::TieSettings& settings) const override;
    Vector3 SecondaryAxis() const override { return swingAxis; }
};

}  // namespace engine
