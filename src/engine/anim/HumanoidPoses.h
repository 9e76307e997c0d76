#pragma once

#include <memory>

#include "engine/anim/AnimationClip.h"

namespace engine {

// Movements that every person can make. Feet that stand keep their place on the ground.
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
// Steps in the direction `way` (x right, y forward), for walking sideways or backwards. Its length is how far the steps
// reach: 1 for the usual ones, 0 for standing.
HumanPose Walk(float time, Vector2 way);
HumanPose Run(float time, Vector2 way);

// Makes a clip with the length and the speed that suit the movement; the caller may add events to it. `BlowLands` is
// the part of a clip after which its blow lands.
std::shared_ptr<AnimationClip> MakeClip(HumanMove move, std::string name);
inline constexpr float BlowLands = 0.4f;

}  // namespace HumanoidPoses

}  // namespace engine
