#pragma once

#include <array>
#include <string_view>

#include "engine/math/Vector.h"

namespace engine {

// The bones of a person. Each is a transform with the name that HumanBones gives it, below its parent bone; the hips
// are below the object that stands on the ground between the feet.
enum class HumanBone {
    Hips,
    Spine,
    Chest,
    Neck,
    Head,
    LeftUpperArm,
    LeftLowerArm,
    LeftHand,
    RightUpperArm,
    RightLowerArm,
    RightHand,
    LeftUpperLeg,
    LeftLowerLeg,
    LeftFoot,
    RightUpperLeg,
    RightLowerLeg,
    RightFoot,
};

inline constexpr int HumanBoneCount = 17;

struct HumanBoneInfo {
    std::string_view name;
    HumanBone parent;  // the hips name themselves
    Vector3 position;  // at rest, in the parent bone, in metres
};

// The rest pose of a person 1.9 m tall: upright, looking forward, arms and legs hanging straight down, no bone turned.
// A bone is the joint at its upper end: knees are LowerLeg, ankles Foot, wrists Hand, and Head is where the chin meets
// the neck. The head fills the last 0.475 m. Other sizes and builds keep the names and move the joints.
inline constexpr std::array<HumanBoneInfo, HumanBoneCount> HumanBones{{
    {"Hips", HumanBone::Hips, {0, 0.80f, 0}},
    {"Spine", HumanBone::Hips, {0, 0.10f, 0}},
    {"Chest", HumanBone::Spine, {0, 0.16f, 0}},
    {"Neck", HumanBone::Chest, {0, 0.29f, 0}},
    {"Head", HumanBone::Neck, {0, 0.075f, 0}},
    {"LeftUpperArm", HumanBone::Chest, {-0.25f, 0.20f, 0}},
    {"LeftLowerArm", HumanBone::LeftUpperArm, {0, -0.24f, 0}},
    {"LeftHand", HumanBone::LeftLowerArm, {0, -0.23f, 0}},
    {"RightUpperArm", HumanBone::Chest, {0.25f, 0.20f, 0}},
    {"RightLowerArm", HumanBone::RightUpperArm, {0, -0.24f, 0}},
    {"RightHand", HumanBone::RightLowerArm, {0, -0.23f, 0}},
    {"LeftUpperLeg", HumanBone::Hips, {-0.12f, -0.06f, 0}},
    {"LeftLowerLeg", HumanBone::LeftUpperLeg, {0, -0.32f, 0}},
    {"LeftFoot", HumanBone::LeftLowerLeg, {0, -0.32f, 0}},
    {"RightUpperLeg", HumanBone::Hips, {0.12f, -0.06f, 0}},
    {"RightLowerLeg", HumanBone::RightUpperLeg, {0, -0.32f, 0}},
    {"RightFoot", HumanBone::RightLowerLeg, {0, -0.32f, 0}},
}};

constexpr const HumanBoneInfo& Info(HumanBone bone) { return HumanBones[int(bone)]; }

}  // namespace engine
