#include "actors/ActorPoses.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/anim/HumanoidPoses.h"
#include "engine/math/MathHelpers.h"

namespace game {

namespace {

using enum HumanBone;

struct PosePlan {
    const char* pose;
    float length;
    bool loops;
    std::vector<float> blows;  // moments of the blows, as parts of the clip
    HumanPose (*person)(float time);
    Vector3 (*move)(float time);  // moves a creature's body, relative to its size
    Vector3 (*turn)(float time);  // degrees
};

float Shake(float time, float times) { return std::sin(time * times * 2 * Pi); }
// Rises from 0 to 1 in the middle of this span of time and falls back.
float Hump(float time, float from, float to) {
    return time <= from || time >= to ? 0 : std::sin((time - from) / (to - from) * Pi);
}
float Rise(float time, float from, float to) { return Math::SmoothStep(0, 1, Math::InverseLerp(from, to, time)); }

HumanPose Standing(float time) { return HumanoidPoses::At(HumanMove::Idle, Math::Repeat(time * 0.3f, 1)); }

HumanPose Slams(float time) { return HumanoidPoses::At(HumanMove::Slam, Math::Repeat(time * 3, 1)); }

// Swings the right hand from behind the head.
HumanPose Throw(float time) {
    HumanPose pose = Standing(time);
    const float drawn = Rise(time, 0, 0.35f) * (1 - Rise(time, 0.4f, 0.52f));
    const float thrown = Rise(time, 0.4f, 0.52f) * (1 - Rise(time, 0.65f, 1));
    pose[Chest] = Quaternion::Euler(-10 * drawn + 18 * thrown, 30 * drawn - 30 * thrown, 0);
    pose[RightUpperArm] = Quaternion::Euler(-165 * drawn - 75 * thrown, 0, 20 * drawn);
    pose[RightLowerArm] = Quaternion::Euler(-75 * drawn - 10 * thrown, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(-60 * drawn + 25 * thrown, 0, -20);
    return pose;
}

// Stretches both arms towards the target.
HumanPose Aim(float time) {
    HumanPose pose = Standing(time);
    const float kick = 2 * Shake(time, 24);
    pose[Chest] = Quaternion::Euler(6 + kick, 0, 0);
    pose[Head] = Quaternion::Euler(-6, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(-86 + kick, 8, 0);
    pose[RightUpperArm] = Quaternion::Euler(-86 + kick, -8, 0);
    return pose;
}

HumanPose Scream(float time) {
    HumanPose pose = Standing(time);
    const float shake = 3 * Shake(time, 40);
    pose[Chest] = Quaternion::Euler(14, shake, 0);
    pose[Head] = Quaternion::Euler(-22 + shake, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(42, 0, -62 + shake);
    pose[RightUpperArm] = Quaternion::Euler(42, 0, 62 - shake);
    pose[LeftLowerArm] = pose[RightLowerArm] = Quaternion::Euler(-35, 0, 0);
    return pose;
}

// Raises both arms to the sky and sways.
HumanPose Summon(float time) {
    HumanPose pose = Standing(time);
    const float up = Rise(time, 0, 0.15f) * (1 - Rise(time, 0.9f, 1)), sway = 12 * Shake(time, 3);
    pose[Chest] = Quaternion::Euler(-10 * up, 0, sway / 2);
    pose[Head] = Quaternion::Euler(-20 * up, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(0, 0, (-145 + sway) * up);
    pose[RightUpperArm] = Quaternion::Euler(0, 0, (145 + sway) * up);
    return pose;
}

// Holds the right hand at the ear and points upwards with the left one.
HumanPose Phone(float time) {
    HumanPose pose = Standing(time);
    pose[RightUpperArm] = Quaternion::Euler(-48, 0, 34);
    pose[RightLowerArm] = Quaternion::Euler(-138, 0, 0);
    pose[Head] = Quaternion::Euler(0, 0, -12);
    pose[LeftUpperArm] = Quaternion::Euler(-155 + 14 * Shake(time, 8), 0, -12);
    return pose;
}

// Runs fast, bent forwards, with the arms stretched back.
HumanPose Charge(float time) {
    HumanPose pose = HumanoidPoses::Run(time, {0, 1});
    pose[Chest] = Quaternion::Euler(26, 0, 0);
    pose[Head] = Quaternion::Euler(-24, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(62, 0, -16);
    pose[RightUpperArm] = Quaternion::Euler(62, 0, 16);
    pose[LeftLowerArm] = pose[RightLowerArm] = Quaternion::Euler(-6, 0, 0);
    return pose;
}

template <HumanMove move> HumanPose As(float time) { return HumanoidPoses::At(move, time); }

// Moves a creature back and then forward, once in the clip: 1 is farthest forward.
float Lunging(float time) { return Hump(time, 0.3f, 0.75f) - 0.35f * Hump(time, 0, 0.32f); }

const PosePlan plans[] = {
    {"slam",
     0.9f,
     false,
     {HumanoidPoses::BlowLands},
     As<HumanMove::Slam>,
     [](float t) { return Vector3(0, 0.5f * Hump(t, 0, 0.42f), 0.3f * Lunging(t)); },
     [](float t) { return Vector3(30 * Lunging(t), 0, 0); }},
    {"slams",
     2.4f,
     false,
     {0.14f, 0.47f, 0.8f},
     Slams,
     [](float t) { return Vector3(0, 0.55f * Hump(Math::Repeat(t * 3, 1), 0, 0.42f), 0); },
     [](float t) { return Vector3(26 * Lunging(Math::Repeat(t * 3, 1)), 0, 0); }},
    {"throw",
     1,
     false,
     {0.46f},
     Throw,
     [](float t) { return Vector3(0, 0, 0.25f * Lunging(t)); },
     [](float t) { return Vector3(38 * Lunging(t), 0, 0); }},
    {"punch",
     0.7f,
     false,
     {HumanoidPoses::BlowLands},
     As<HumanMove::PunchRight>,
     [](float t) { return Vector3(0, 0, 0.6f * Lunging(t)); },
     [](float t) { return Vector3(0, -40 * Lunging(t), 0); }},
    {"kick",
     0.8f,
     false,
     {HumanoidPoses::BlowLands},
     As<HumanMove::Kick>,
     [](float t) { return Vector3(0, 0.4f * Hump(t, 0, 0.8f), 0); },
     [](float t) { return Vector3(0, 360 * Rise(t, 0.15f, 0.7f), 0); }},
    {"aim",
     3,
     true,
     {0.1f},
     Aim,
     [](float t) { return Vector3(0, 0, -0.02f * Shake(t, 24)); },
     [](float t) { return Vector3(6 + 1.5f * Shake(t, 24), 0, 0); }},
    {"scream",
     2,
     true,
     {0.15f},
     Scream,
     [](float t) { return Vector3(0, 0.03f * Shake(t, 30), 0); },
     [](float t) { return Vector3(-12 + 3 * Shake(t, 20), 0, 3 * Shake(t, 26)); }},
    {"summon",
     2.6f,
     false,
     {0.5f},
     Summon,
     [](float t) { return Vector3(0, 0.5f * Hump(t, 0, 1), 0); },
     [](float t) { return Vector3(0, 720 * Rise(t, 0.05f, 0.95f), 0); }},
    {"phone",
     3,
     true,
     {0.2f},
     Phone,
     [](float t) { return Vector3(0, 0.08f * std::abs(Shake(t, 3)), 0); },
     [](float t) { return Vector3(0, 0, 10 * Shake(t, 3)); }},
    {"charge",
     0.4f,
     true,
     {},
     Charge,
     [](float t) { return Vector3(0, 0.12f * std::abs(Shake(t, 1)), 0); },
     [](float t) { return Vector3(22, 0, 5 * Shake(t, 1)); }},
};

std::shared_ptr<AnimationClip> MakePose(const PosePlan& plan, const char* name, const char* method) {
    auto clip = std::make_shared<AnimationClip>(name, plan.length, plan.loops);
    if (!plan.loops) clip->Call(0, "AttackSound");
    for (const float blow : plan.blows) {
        if (!plan.loops) clip->Call(blow * plan.length, "Swoosh");
        clip->Call(blow * plan.length, method);
    }
    return clip;
}

const PosePlan& PlanOf(const std::string& pose) {
    const auto found = std::ranges::find(plans, pose, &PosePlan::pose);
    return found == std::end(plans) ? plans[0] : *found;
}

}  // namespace

bool IsPose(std::string_view name) { return std::ranges::count(plans, name, &PosePlan::pose) > 0; }
bool HasBlow(const std::string& pose) { return !PlanOf(pose).blows.empty(); }

AnimationClipRef PersonPose(const std::string& pose, const char* name, const char* method) {
    const PosePlan& plan = PlanOf(pose);
    auto clip = MakePose(plan, name, method);
    clip->Body(plan.person);
    return clip;
}

AnimationClipRef CreaturePose(const std::string& pose, const char* name, const char* method) {
    const PosePlan& plan = PlanOf(pose);
    auto clip = MakePose(plan, name, method);
    clip->Move("Body", plan.move);
    clip->Turn("Body", plan.turn);
    return clip;
}

}  // namespace game
