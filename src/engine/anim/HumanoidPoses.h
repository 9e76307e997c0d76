#pragma once

#include <memory>

#include "engine/anim/AnimationClip.h"

namespace engine {

// What every person can do. Feet that stand keep their place on the ground.
enum class HumanMove {
    Idle,
    Walk,
    Run,
    Jump,
    Fall,   // through the air, for as long as it takes
    Hover,  // hangs in the air, carried by something on the back
    Sit,    // on a seat whose top is 0.45 m high
    PunchRight,
    PunchLeft,
    Kick,
    Slam,  // both fists from above
    HitFromLeft,
    HitFromRight,
    DieOnBack,
    DieOnBelly,
    GetUpFromBack,
    GetUpFromBelly,
};

namespace HumanoidPoses {

// The pose at a part of the movement, 0 to 1. Movements that repeat join up at the ends.
HumanPose At(HumanMove move, float time);
// Steps in another direction (x right, y forward), for those who walk sideways or backwards. Its length is how far the
// steps reach: 1 for the usual ones, 0 for standing.
HumanPose Walk(float time, Vector2 way);
HumanPose Run(float time, Vector2 way);

// A clip with the length that suits the movement and the way that its steps make, ready for moments of one's own.
// Blows land at this part of their clip.
std::shared_ptr<AnimationClip> MakeClip(HumanMove move, std::string name);
inline constexpr float BlowLands = 0.4f;

}  // namespace HumanoidPoses

}  // namespace engine
