#pragma once

#include <string>

#include "engine/anim/AnimationClip.h"
#include "engine/data/Word.h"

namespace game {

// How a body shows that it does something special. The names are those of assets/moves: slam, slams (three times),
// throw, punch, kick, aim, scream, summon, phone, charge. Aiming, screaming and charging go on until something else
// begins.
struct ActorPoses {
    std::string power = "summon";   // of its super powers
    std::string special = "throw";  // of its special attacks
    std::string rush = "charge";    // of those that rush at somebody
    bool leaves = false;            // nothing stays of it after its death
};

bool IsPose(std::string_view name);
using PoseName = Word<IsPose>;
bool HasBlow(const std::string& pose);  // whoever charges just runs

// A clip that calls this method at each blow. An unknown pose slams.
AnimationClipRef PersonPose(const std::string& pose, const char* name, const char* method);
AnimationClipRef CreaturePose(const std::string& pose, const char* name, const char* method);

}  // namespace game
