#include "engine/anim/HumanoidPoses.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
namespace {

constexpr int moves = int(HumanMove::GetUpFromBelly) + 1;

// The place of a bone's point in this pose, for a person 1.9 m tall.
Vector3 Place(const HumanPose& pose, HumanBone bone, Vector3 point) {
    while (bone != HumanBone::Hips) {
        point = Info(bone).position + pose[bone] * point;
        bone = Info(bone).parent;
    }
    return Info(bone).position + pose.hips + pose[bone] * point;
}

constexpr Vector3 toes{0, -0.1f, 0.14f}, heel{0, -0.1f, -0.06f};

TEST(HumanoidPoses, MoveSmoothlyAndJoinUp) {
    for (int move = 0; move < moves; ++move) {
        const auto clip = HumanoidPoses::MakeClip(HumanMove(move), "move");
        const int frames = int(std::ceil(clip->length * 120));
        HumanPose before = HumanoidPoses::At(HumanMove(move), 0);
        if (clip->loops) before = HumanoidPoses::At(HumanMove(move), 1 - 1.0f / frames);
        for (int frame = clip->loops ? 0 : 1; frame <= frames; ++frame) {
            const HumanPose pose = HumanoidPoses::At(HumanMove(move), float(frame) / frames);
            for (int bone = 0; bone < HumanBoneCount; ++bone)
                EXPECT_LT(Quaternion::Angle(before.turns[bone], pose.turns[bone]), 26)
                    << "move " << move << ", frame " << frame << " of " << frames << ", " << HumanBones[bone].name;
            EXPECT_LT(Vector3::Distance(before.hips, pose.hips), 0.05f) << "move " << move << ", frame " << frame;
            before = pose;
        }
    }
}

TEST(HumanoidPoses, NobodySinksIntoTheGround) {
    using enum HumanBone;
    for (int move = 0; move < moves; ++move) {
        for (float time = 0; time <= 1; time += 0.02f) {
            const HumanPose pose = HumanoidPoses::At(HumanMove(move), time);
            for (const auto& [bone, point] : {std::pair{LeftFoot, toes},
                                              {RightFoot, toes},
                                              {LeftFoot, heel},
                                              {RightFoot, heel},
                                              {LeftHand, {}},
                                              {RightHand, {}},
                                              {Hips, {}}})
                EXPECT_GT(Place(pose, bone, point).y, -0.01f) << "move " << move << " at " << time;
        }
    }
}

// While the body moves at the clip's speed, the foot that stands must stay in its place in the world.
TEST(HumanoidPoses, FeetDoNotSlide) {
    for (const HumanMove move : {HumanMove::Walk, HumanMove::Run}) {
        const auto clip = HumanoidPoses::MakeClip(move, "go");
        const float way = clip->rootVelocity.z * clip->length;
        int standing = 0;
        for (float time = 0; time < 1; time += 0.01f) {
            for (const HumanBone foot : {HumanBone::LeftFoot, HumanBone::RightFoot}) {
                const Vector3 now = Place(HumanoidPoses::At(move, time), foot, toes);
                const Vector3 next = Place(HumanoidPoses::At(move, time + 0.01f), foot, toes);
                if (now.y > 0.0005f || next.y > 0.0005f) continue;
                ++standing;
                EXPECT_NEAR(next.z + way * 0.01f, now.z, 0.002f) << time;
            }
        }
        EXPECT_GT(standing, move == HumanMove::Walk ? 90 : 40);
    }
}

TEST(HumanoidPoses, BlowsLandWhenTheySay) {
    for (const auto& [move, bone] : {std::pair{HumanMove::PunchRight, HumanBone::RightHand},
                                     {HumanMove::PunchLeft, HumanBone::LeftHand},
                                     {HumanMove::Kick, HumanBone::RightFoot}}) {
        float furthest = 0, when = 0;
        for (float time = 0; time <= 1; time += 0.01f) {
            const float reach = Place(HumanoidPoses::At(move, time), bone, {}).z;
            if (reach > furthest) furthest = reach, when = time;
        }
        EXPECT_GT(furthest, 0.5f);
        EXPECT_NEAR(when, HumanoidPoses::BlowLands, 0.05f);
    }
}

}  // namespace
}  // namespace engine
