#include "online/session/AvatarMoves.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Animator.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/math/MathHelpers.h"
#include "online/session/GunType.h"
#include "online/session/PlayerState.h"

namespace game::TarnwickOnline {

namespace {

using enum HumanBone;

constexpr AnimatorName ahead = "Vertical", aside = "Horizontal", gunType = "GunType", upperState = "UpperState";

// --- Legs ---

const AnimationClip& Running() {
    static const auto run = HumanoidPoses::MakeClip(HumanMove::Run, "Run");
    return *run;
}

HumanPose Going(float time, const Animator& animator) {
    const Vector2 way(animator.GetFloat(aside), animator.GetFloat(ahead));
    const float speed = way.Length();
    const HumanPose standing = HumanoidPoses::At(HumanMove::Idle, time);
    constexpr float fullSteps = 2.5f;  // metres a second
    if (speed < 0.05f) return standing;
    return HumanPose::Blend(standing, HumanoidPoses::Run(time, way / speed), std::min(speed / fullSteps, 1.0f));
}

// A jump, from the moment when the feet have left the ground: the body stretches, draws up its legs and lets them down
// again.
AnimationClipRef Leap() {
    auto clip = std::make_shared<AnimationClip>("Jump", 1.1f);
    constexpr float leaves = 0.3f;  // part of the whole movement at which the feet leave the ground
    clip->Body([](float time) { return HumanoidPoses::At(HumanMove::Jump, Math::Lerp(leaves, 1, time)); });
    return clip;
}

// The knees give way for a moment.
AnimationClipRef Land() {
    auto clip = std::make_shared<AnimationClip>("Land", 0.3f);
    constexpr float deepest = 0.14f;  // part of the jump at which the knees are bent most; landing goes back from there
    clip->Body([](float time) { return HumanoidPoses::At(HumanMove::Jump, deepest * (1 - time)); });
    return clip;
}

// --- Arms ---

struct Grip {
    Vector3 upper, lower;  // degrees
};

void Bend(HumanPose& pose, const Grip& right, const Grip& left) {
    pose[RightUpperArm] = Quaternion::Euler(right.upper);
    pose[RightLowerArm] = Quaternion::Euler(right.lower);
    pose[LeftUpperArm] = Quaternion::Euler(left.upper);
    pose[LeftLowerArm] = Quaternion::Euler(left.lower);
}

// Arms that hold the weapon ready and point it ahead; a shot lifts it by `kick` degrees. While the player reloads, his
// left hand goes to his belt and back.
HumanPose Holding(const Animator& animator, float time, float kick = 0) {
    HumanPose pose;
    switch (GunType(animator.GetInt(gunType))) {
        case GunType::Knife: Bend(pose, {{-30, 0, 10}, {-70, 0, 0}}, {{-20, 0, -10}, {-50, 0, 0}}); break;
        case GunType::Pistol:
        case GunType::ToolGun:
        case GunType::BalloonGun:
        case GunType::Shocker:
            Bend(pose, {{-62 - kick, -14, 0}, {-28, -4, 0}}, {{-58 - kick, 30, 0}, {-36, 12, 0}});
            break;
        case GunType::Launcher: Bend(pose, {{-30 - kick, 0, 24}, {-110, -10, 0}}, {{-70, 26, 0}, {-40, 20, 0}}); break;
        default: Bend(pose, {{-12 - kick, 0, 14}, {-78, -14, 0}}, {{-52 - kick, 26, 0}, {-38, 24, 0}}); break;
    }
    if (PlayerFPState(animator.GetInt(upperState)) != PlayerFPState::Reloading) return pose;
    const float away = 0.5f - 0.5f * std::cos(time * 2 * Pi);
    pose[LeftUpperArm] = Quaternion::Slerp(pose[LeftUpperArm], Quaternion::Euler(-8, 0, -14), away);
    pose[LeftLowerArm] = Quaternion::Slerp(pose[LeftLowerArm], Quaternion::Euler(-50, 30, 0), away);
    return pose;
}

// Degrees by which a shot lifts the weapon, for each way to fire.
constexpr struct {
    const char* state;
    float kick;
} shots[]{{"RifleFire", 5}, {"PistolFire", 11}, {"BurstFire", 5}, {"LauncherFire", 15}};

AnimationClipRef Shot(const char* name, float kick) {
    auto clip = std::make_shared<AnimationClip>(name, 0.2f);
    clip->Body([kick](float time, const Animator& animator) { return Holding(animator, 0, kick * (1 - time)); });
    return clip;
}

// A throw over the shoulder, from behind the head.
AnimationClipRef Throw() {
    auto clip = std::make_shared<AnimationClip>("Throw", 0.5f);
    clip->Body([](float time, const Animator& animator) {
        HumanPose pose = Holding(animator, 0);
        const float back = Math::SmoothStep(0, 1, std::min(time / 0.3f, 1.0f)),
                    thrown = Math::SmoothStep(0, 1, Math::Clamp01((time - 0.3f) / 0.2f));
        pose[RightUpperArm] = Quaternion::Euler(-175 * back + 110 * thrown, 0, 12);
        pose[RightLowerArm] = Quaternion::Euler(-100 * back + 85 * thrown, 0, 0);
        return pose;
    });
    return clip;
}

// A stab from above down to the left.
AnimationClipRef Stab() {
    auto clip = std::make_shared<AnimationClip>("FireKnife", 0.4f);
    clip->Body([](float time, const Animator& animator) {
        HumanPose pose = Holding(animator, 0);
        const float raised = std::sin(std::min(time * 2.5f, 1.0f) * Pi), struck = std::sin(time * Pi);
        pose[RightUpperArm] = Quaternion::Euler(-30 - 110 * raised - 30 * struck, -30 * struck, 10);
        pose[RightLowerArm] = Quaternion::Euler(-70 + 50 * struck, 0, 0);
        return pose;
    });
    return clip;
}

AnimationClipRef Draw() {
    auto clip = std::make_shared<AnimationClip>("Equip", 0.3f);
    clip->Body([](float time, const Animator& animator) {
        HumanPose low;
        Bend(low, {{10, 0, 8}, {-40, 0, 0}}, {{10, 0, -8}, {-40, 0, 0}});
        return HumanPose::Blend(low, Holding(animator, 0), Math::SmoothStep(0, 1, time));
    });
    return clip;
}

AnimatorControllerRef Make() {
    const auto clip = [](const char* name, float length, auto pose) {
        auto made = std::make_shared<AnimationClip>(name, length, true);
        made->Body(pose);
        return made;
    };
    auto controller = std::make_shared<AnimatorController>();
    controller->Int("BodyState").Float("Vertical").Float("Horizontal").Float("Speed").Float("Turn").Float("Pace");
    controller->Bool("isGround", true).Bool("Jetpack").Int("UpperState").Int("GunType", -1).Float("ReloadSpeed", 1);

    AnimatorLayer& legs = controller->Layer("Legs");
    const auto flying = HumanoidPoses::MakeClip(HumanMove::Fall, "Fall");
    AnimatorState& move = legs.State("Move", clip("Move", 1, Going)).SpeedFrom("Pace");
    move.To("Jump").Unless("isGround").Fade(0.08f);
    AnimatorState& jump = legs.State("Jump", Leap());
    jump.To("Land").When("isGround").WhenBelow("Speed", 1).Fade(0.06f);
    jump.To("Move").When("isGround").Fade(0.12f);
    jump.To("Fall").After(1).Fade(0.3f);
    jump.To("Hover").When("Jetpack").Fade(0.25f);
    AnimatorState& fall = legs.State("Fall", flying);
    fall.To("Move").When("isGround").Fade(0.12f);
    fall.To("Hover").When("Jetpack").Fade(0.3f);
    AnimatorState& hover = legs.State("Hover", HumanoidPoses::MakeClip(HumanMove::Hover, "Hover"));
    hover.To("Move").When("isGround").Fade(0.15f);
    hover.To("Fall").Unless("Jetpack").Fade(0.8f);
    AnimatorState& land = legs.State("Land", Land());
    land.To("Move").WhenAbove("Speed", 1).Fade(0.1f);
    land.To("Move").After(1).Fade(0.1f);
    legs.State("Slide", HumanoidPoses::MakeClip(HumanMove::Sit, "Slide"));
    legs.State("gliding-1", flying).To("Move").When("isGround");

    AnimatorLayer& arms = controller->Layer("Arms", 1, LeftArm | RightArm);
    arms.State("EmptyUpper").To("Holding").WhenAbove("GunType", -1);
    AnimatorState& holding =
        arms.State("Holding",
                   clip("Holding", 1, [](float time, const Animator& animator) { return Holding(animator, time); }))
            .SpeedFrom("ReloadSpeed");
    holding.To("EmptyUpper").WhenEqual("GunType", -1);
    arms.State("Equip", Draw()).To("Holding").After(1);
    for (const auto& [state, kick] : shots) arms.State(state, Shot(state, kick)).To("Holding").After(1);
    arms.State("FireKnife", Stab()).To("Holding").After(1);
    arms.State("Throw", Throw()).To("Holding").After(1);

    AnimatorLayer& hits = controller->Layer("Hits", 0.8f, UpperBody);
    hits.State("Unhurt");
    hits.State("Right Hit", HumanoidPoses::MakeClip(HumanMove::HitFromRight, "Right Hit")).To("Unhurt").After(1);
    hits.State("Left Hit", HumanoidPoses::MakeClip(HumanMove::HitFromLeft, "Left Hit")).To("Unhurt").After(1);
    return controller;
}

}  // namespace

float KickOf(const Animator& animator) {
    const AnimatorStateInfo arms = animator.CurrentState(1);
    for (const auto& [state, kick] : shots)
        if (arms.Is(state)) return kick * std::max(1 - arms.normalizedTime, 0.0f);
    return 0;
}

// Cycles a second of the running clip. At rest it still moves a little, like breathing; its speed has a limit.
float PaceOf(float speed) {
    constexpr float breathing = 0.3f, quickest = 1.75f;
    const AnimationClip& run = Running();
    return std::max(breathing, std::min(speed / run.rootVelocity.z, quickest) / run.length);
}

AnimatorControllerRef AvatarAnimator() {
    static const AnimatorControllerRef controller = Make();
    return controller;
}

}  // namespace game::TarnwickOnline
