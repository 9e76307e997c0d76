#pragma once

#include "engine/physics/Joint.h"

namespace engine {

// Pulls two anchors together, or apart, until their distance is within the limits.
class SpringJoint : public Joint {
public:
    float spring = 10;  // newtons a metre
    float damper = 0.2f;
    float minDistance = 0, maxDistance = 0;  // metres

protected:
    void Describe(detail::TieSettings& settings) const override;
};

}  // namespace engine
