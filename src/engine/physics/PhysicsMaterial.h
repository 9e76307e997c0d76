#pragma once

#include <memory>
#include <string>

#include "engine/Forward.h"

namespace engine {

// The friction and bounce of a collider. Changes count from the next physics step on.
class PhysicsMaterial {
public:
    // Rules that make one value out of those of two touching materials. If they have different rules, the later one
    // here counts.
    enum class Combine { Average, Minimum, Multiply, Maximum };

    std::string name;
    float dynamicFriction = 0.6f;  // while sliding
    float staticFriction = 0.6f;   // at rest
    float bounciness = 0;          // 0 to 1: the part of the speed that a bounce gives back
    Combine frictionCombine = Combine::Average;
    Combine bounceCombine = Combine::Average;
};

using PhysicsMaterialRef = std::shared_ptr<PhysicsMaterial>;

}  // namespace engine
