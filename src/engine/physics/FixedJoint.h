#pragma once

#include "engine/physics/Joint.h"

namespace engine {

// Holds two bodies together as if they were one.
class FixedJoint : public Joint {
protected:
    void Describe(detail::TieSettings& settings) const override;
};

}  // namespace engine
