#pragma once

#include <array>
#include <cstdint>

#include "engine/anim/HumanBones.h"
#include "engine/math/Quaternion.h"

namespace engine {

// The pose of a person: the turn of every bone from the rest pose, and where the hips are.
struct HumanPose {
    std::array<Quaternion, HumanBoneCount> turns;
    Vector3 hips;  // moved from rest, in metres of a person 1.9 m tall

    Quaternion& operator[](HumanBone bone) { return turns[int(bone)]; }
    Quaternion operator[](HumanBone bone) const { return turns[int(bone)]; }

    static HumanPose Blend(const HumanPose& a, const HumanPose& b, float t);
};

// Bones as bits, for layers that move only a part of the body.
using HumanBoneMask = uint32_t;
constexpr HumanBoneMask Bit(HumanBone bone) { return 1u << int(bone); }
inline constexpr HumanBoneMask WholeBody = (1u << HumanBoneCount) - 1;
inline constexpr HumanBoneMask LeftArm =
    Bit(HumanBone::LeftUpperArm) | Bit(HumanBone::LeftLowerArm) | Bit(HumanBone::LeftHand);
inline constexpr HumanBoneMask RightArm =
    Bit(HumanBone::RightUpperArm) | Bit(HumanBone::RightLowerArm) | Bit(HumanBone::RightHand);
inline constexpr HumanBoneMask UpperBody =
    LeftArm | RightArm | Bit(HumanBone::Spine) | Bit(HumanBone::Chest) | Bit(HumanBone::Neck) | Bit(HumanBone::Head);

}  // namespace engine
