#pragma once

#include <string>

#include "engine/anim/AnimationClip.h"
#include "engine/data/Word.h"

namespace game {

// The names of the poses that a body takes for its special moves, as in assets/moves: slam, slams (three times), throw,
// punch, kick, aim, scream, summon, phone, charge. Aiming, screaming and charging go on until something else begins.
struct ActorPoses {
    std::string power = "summon";   // for super powers
    std::string special = "throw";  // for special attacks
    std::string rush = "charge";    // for attacks that rush at the target
    bool leaves = false;            // the actor vanishes when it dies
};

bool IsPose(std::string_view name);
using PoseName = Word<IsPose>;
bool HasBlow(const std::string& pose);  // false for poses without a blow, such as charge

// Makes a clip of the pose that calls `method` at each blow. An unknown pose becomes a slam.
AnimationClipRef PersonPose(const std::string& pose, const char* name, const char* method);
AnimationClipRef CreaturePose(const std::string& pose, const char* name, const char* method);

}  // namespace game
