#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace engine {

// Lets its body take along the characters that stand on it, such as the cabin of a lift. Neither they nor kinematic
// bodies, such as actors who stand, can stop it: it pushes characters aside and passes through the others.
class MovingFloor : public Component {
public:
    // Returns where a rider is now who stood at `rider` when the floor was at `before`. Riders stay upright.
    Pose Carry(const Pose& rider, const Pose& before) const;
};

}  // namespace engine
