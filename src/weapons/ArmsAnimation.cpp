#include "weapons/ArmsAnimation.h"

#include <cmath>

#include "engine/math/MathHelpers.h"
#include "weapons/events/StateSounds.h"

namespace game::Ombrevo::Kestrune {

namespace {

using Clip = std::shared_ptr<AnimationClip>;
using Sound = PlaySoundCharacterBehaviour::SoundType;

constexpr const char* held = "Inventory";
constexpr const char* leftArm = "Body/LeftUpperArm";
constexpr const char* leftFore = "Body/LeftUpperArm/LeftLowerArm";
constexpr const char* leftHand = "Body/LeftUpperArm/LeftLowerArm/LeftHand";
constexpr const char* rightArm = "Body/RightUpperArm";
constexpr const char* rightFore = "Body/RightUpperArm/RightLowerArm";
constexpr const char* leftWeight = "Alpha IK Hand Left";
constexpr const char* rightWeight = "Alpha IK Hand Right";

constexpr float softly = 0.4f;  // volume compared to a shot: 8 dB less

Clip Make(const char* name, float length, bool loops = false) {
    return std::make_shared<AnimationClip>(name, length, loops);
}

// 0 before `from`, 1 after `to`, with soft ends.
float Rise(float t, float from, float to) { return Math::SmoothStep(0, 1, Math::InverseLerp(from, to, t)); }

// Rises from 0 to 1, stays there and falls again.
float Stay(float t, float up, float high, float low, float down) { return Rise(t, up, high) - Rise(t, low, down); }

// Rises quickly and falls slowly.
float Kick(float t) { return t < 0.15f ? t / 0.15f : std::pow(1 - (t - 0.15f) / 0.85f, 2.0f); }

// Rotations of the left arm's parts while a monster shows its claws. The right arm mirrors them.
constexpr Vector3 clawUpper{-16, 3, 0}, clawFore{-14, 6, 0};
constexpr Vector3 Mirrored(Vector3 turn) { return {turn.x, -turn.y, -turn.z}; }

// Shows or hides the grenade in the left hand.
void ShowGrenade(AnimationClip& clip, AnimationClip::Part shown) {
    clip.Set(std::string(leftHand) + "/Grenade", "shown", std::move(shown),
             [](GameObject& grenade, float now) { grenade.SetActive(now > 0.5f); });
}

Clip Rest(float bob, bool claws) {
    // At rest the arms move with the breath, while walking with the steps.
    auto clip = Make(bob == 0 ? "Idle" : "Walk", bob == 0 ? 4 : 0.75f, true);
    clip->Move(held, [bob](float t) {
        const float round = t * 2 * Pi;
        return bob == 0 ? Vector3(0, 0.004f * std::sin(round), 0)
                        : Vector3(0.014f * std::sin(round), -0.012f * std::abs(std::cos(round)), 0) * bob;
    });
    clip->Turn(held, [bob](float t) { return Vector3(0, 0, 1.6f * bob * std::sin(t * 2 * Pi)); });
    // The arms' own rotations are zero in these clips. CharacterKinematics pulls them to the weapon afterwards.
    for (const char* bone : {leftArm, leftFore, leftHand, "Body/RightUpperArm", "Body/RightUpperArm/RightLowerArm",
                             "Body/RightUpperArm/RightLowerArm/RightHand"})
        if (!claws) clip->Turn(bone, [](float) { return Vector3::Zero; });
    if (claws) {
        const auto sway = [bob](float t) { return Vector3(std::sin(t * 2 * Pi) * (bob == 0 ? 1.5f : 5 * bob), 0, 0); };
        clip->Turn(leftArm, [sway](float t) { return clawUpper + sway(t); });
        clip->Turn(rightArm, [sway](float t) { return Mirrored(clawUpper) - sway(t); });
        clip->Turn(leftFore, [](float) { return clawFore; });
        clip->Turn(rightFore, [](float) { return Mirrored(clawFore); });
    }
    const float follows = claws ? 0 : 1;
    for (const char* weight : {leftWeight, rightWeight}) clip->SetParameter(weight, [=](float) { return follows; });
    clip->SetParameter("Alpha Action Offset", [](float) { return 0; });
    ShowGrenade(*clip, [](float) { return 0; });  // hides it after a throw that was cut off
    return clip;
}

void AddLocomotion(AnimatorController& arms, bool claws) {
    arms.Layer("Layer Locomotion")
        .State("Locomotion")
        .Blend("Movement", {{Rest(0, claws), 0}, {Rest(1, claws), 1}})
        .SpeedFrom("Play Rate Locomotion");
}

void AddHolster(AnimatorController& arms) {
    const auto away = [](float part) { return Vector3(0.02f, -0.38f, -0.1f) * part; };
    const auto tilt = [](float part) { return Vector3(50, -12, 0) * part; };
    auto unholster = Make("Unholster", 0.32f);
    unholster->Move(held, [=](float t) { return away(1 - Rise(t, 0, 1)); });
    unholster->Turn(held, [=](float t) { return tilt(1 - Rise(t, 0, 1)); });
    unholster->Call(0.3f, "OnAnimationEndedHolster");
    auto holster = Make("Holster", 0.22f);
    holster->Move(held, [=](float t) { return away(Rise(t, 0, 1)); });
    holster->Turn(held, [=](float t) { return tilt(Rise(t, 0, 1)); });
    holster->Call(0.2f, "OnAnimationEndedHolster");
    // Raises the empty hands after the weapon was put away.
    auto bare = Make("Bare Hands", 4, true);
    bare->Move(held, [=](float) { return away(1); });
    bare->Turn(held, [=](float) { return tilt(1); });
    for (const char* weight : {leftWeight, rightWeight}) bare->SetParameter(weight, [](float) { return 0; });
    const auto sway = [](float t) { return Vector3(std::sin(t * 2 * Pi) * 1.5f, 0, 0); };
    bare->Turn(leftArm, [=](float t) { return clawUpper + sway(t); });
    bare->Turn(rightArm, [=](float t) { return Mirrored(clawUpper) - sway(t); });
    bare->Turn(leftFore, [](float) { return clawFore; });
    bare->Turn(rightFore, [](float) { return Mirrored(clawFore); });

    // The layer begins with drawing the weapon, so every new weapon is drawn.
    auto& layer = arms.Layer("Layer Holster");
    layer.State("Unholster", unholster)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) {
            sound.soundType = Sound::Unholster;
            sound.audioSettings.volume = softly;
        })
        .To("Holster")
        .When("Holstered")
        .Fade(0.02f);
    auto& putAway = layer.State("Holster", holster).Script<PlaySoundCharacterBehaviour>([](auto& sound) {
        sound.soundType = Sound::Holster;
        sound.audioSettings.volume = softly;
    });
    putAway.To("Unholster").Unless("Holstered").Fade(0.02f);
    putAway.To("Bare Hands").After(1).When("Holstered").Fade(0.2f);
    layer.State("Bare Hands", bare).To("Unholster").Unless("Holstered").Fade(0.1f);
}

// The weapon moves in front of the chest, and the left hand takes the magazine out and brings a new one.
Clip Reload(const char* name, float length, bool empty) {
    auto clip = Make(name, length);
    clip->Move(held, [](float t) { return Vector3(-0.05f, -0.02f, -0.04f) * Stay(t, 0, 0.18f, 0.8f, 1); });
    clip->Turn(held, [](float t) {
        const float shake = 4 * std::sin(t * 40) * Stay(t, 0.55f, 0.58f, 0.6f, 0.68f);
        return Vector3(-16 + shake, -8, 24) * Stay(t, 0, 0.18f, 0.8f, 1);
    });
    clip->SetParameter(leftWeight, [](float t) { return 1 - Stay(t, 0.14f, 0.26f, 0.52f, 0.62f); });
    clip->Turn(leftArm, [](float t) { return Vector3(28, 22, 0) * Stay(t, 0.14f, 0.3f, 0.5f, 0.62f); });
    clip->Call(length * 0.26f, "OnSetActiveMagazine", 0);
    clip->Call(length * 0.5f, "OnSetActiveMagazine", 1);
    clip->Call(length * 0.64f, "OnAmmunitionFill", 0);
    if (empty) clip->Call(length * 0.72f, "OnSlideBack", 0);
    clip->Call(length * 0.97f, "OnAnimationEndedReload");
    return clip;
}

void AddRoundByRound(AnimatorLayer& layer) {
    const auto tilted = [](float part) { return Vector3(-10, 10, -28) * part; };
    auto open = Make("Reload Open", 0.35f);
    open->Turn(held, [=](float t) { return tilted(Rise(t, 0, 1)); });
    auto insert = Make("Reload Insert", 0.5f);
    insert->Turn(held, [=](float t) { return tilted(1) + Vector3(3, 0, 0) * Stay(t, 0.4f, 0.5f, 0.5f, 0.7f); });
    insert->SetParameter(leftWeight, [](float t) { return Rise(t, 0.5f, 0.9f); });
    insert->Turn(leftArm, [](float t) { return Vector3(14, 16, 0) * (1 - Rise(t, 0.35f, 0.6f)); });
    insert->Call(0.3f, "OnAmmunitionFill", 1);
    auto close = Make("Reload Close", 0.4f);
    close->Turn(held, [=](float t) { return tilted(1 - Rise(t, 0, 1)); });
    close->Call(0.1f, "OnSlideBack", 0);
    close->Call(0.38f, "OnAnimationEndedReload");

    layer.State("Reload Open", open)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::ReloadOpen; })
        .To("Reload Insert")
        .After(1)
        .Fade(0);
    auto& inserting = layer.State("Reload Insert", insert).Script<PlaySoundCharacterBehaviour>([](auto& sound) {
        sound.soundType = Sound::ReloadInsert;
    });
    inserting.To("Reload Close").After(1).Unless("Reloading").Fade(0.05f);
    inserting.To("Reload Insert").After(1).When("Reloading").Fade(0);
    layer.State("Reload Close", close)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::ReloadClose; })
        .To("Nothing")
        .After(1)
        .Fade(0.1f);
}

void AddActions(AnimatorController& arms, const ArmsStyle& style) {
    auto& layer = arms.Layer("Layer Actions");
    layer.State("Nothing");

    auto inspect = Make("Inspect", 2.4f);
    inspect->Move(held, [](float t) { return Vector3(-0.06f, 0.03f, -0.05f) * Stay(t, 0, 0.2f, 0.85f, 1); });
    inspect->Turn(held, [](float t) {
        return Vector3(-8, -52, 6) * Stay(t, 0, 0.2f, 0.4f, 0.55f) +
               Vector3(-14, 24, 38) * Stay(t, 0.45f, 0.6f, 0.85f, 1);
    });
    inspect->Call(2.35f, "OnAnimationEndedInspect");
    layer.State("Inspect", inspect).To("Nothing").After(1).Fade(0.1f);

    layer.State("Reload", Reload("Reload", 1.5f, false)).To("Nothing").After(1).Fade(0.1f);
    layer.State("Reload Empty", Reload("Reload Empty", 1.8f, true)).To("Nothing").After(1).Fade(0.1f);
    AddRoundByRound(layer);

    if (!style.boltAction) return;
    auto bolt = Make("Bolt Action", 0.6f);
    bolt->Turn(held, [](float t) { return Vector3(-5, 0, 10) * Stay(t, 0, 0.25f, 0.7f, 1); });
    bolt->Move(held, [](float t) { return Vector3(0, -0.01f, -0.025f) * Stay(t, 0.2f, 0.4f, 0.45f, 0.65f); });
    bolt->Call(0.2f, "OnEjectCasing");
    bolt->Call(0.56f, "OnAnimationEndedBolt");
    layer.State("Bolt Action", bolt)
        .Script<BoltBehaviour>()
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::BoltAction; })
        .To("Nothing")
        .After(1)
        .Fade(0.08f);
    layer.FromAny("Bolt Action").When("Bolt Action").Fade(0.05f);
}

// First one claw strikes, then the other.
Clip Swipe() {
    auto clip = Make("Fire", 0.8f);
    const auto upper = [](float from) {
        return [from](float t) {
            return Vector3(-10, -18, 0) * Stay(t, from, from + 0.14f, from + 0.16f, from + 0.3f) +
                   Vector3(4, 24, 0) * Stay(t, from + 0.14f, from + 0.34f, from + 0.4f, from + 0.62f);
        };
    };
    clip->Turn(leftArm, [part = upper(0)](float t) { return clawUpper + part(t); });
    clip->Turn(rightArm, [part = upper(0.36f)](float t) { return Mirrored(clawUpper + part(t)); });
    clip->Turn(leftFore, [](float t) { return clawFore + Vector3(-14, 0, 0) * Stay(t, 0, 0.14f, 0.2f, 0.4f); });
    clip->Turn(rightFore,
               [](float t) { return Mirrored(clawFore) + Vector3(-14, 0, 0) * Stay(t, 0.36f, 0.5f, 0.56f, 0.76f); });
    return clip;
}

void AddShots(AnimatorController& arms, const ArmsStyle& style) {
    auto& layer = arms.Layer("Layer Overlay");
    layer.State("Nothing");
    if (style.hold == ArmsStyle::Hold::Claws) {
        layer.State("Fire", Swipe()).To("Nothing").After(1).Fade(0.05f);
        return;
    }
    auto fire = Make("Fire", 0.24f);
    const float kick = style.kick;
    fire->Move(held, [kick](float t) { return Vector3(0, 0.004f, -0.035f) * kick * Kick(t); });
    fire->Turn(held, [kick](float t) { return Vector3(-3.2f, 0.5f, 0.8f) * kick * Kick(t); });
    if (style.ejects && !style.boltAction) fire->Call(0.03f, "OnEjectCasing");
    layer.State("Fire", fire)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::Fire; })
        .To("Nothing")
        .After(1)
        .Fade(0);
    auto empty = Make("Fire Empty", 0.15f);
    empty->Turn(held, [](float t) { return Vector3(1, 0, 0) * Kick(t); });
    layer.State("Fire Empty", empty)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::FireEmpty; })
        .To("Nothing")
        .After(1)
        .Fade(0);
}

// The left hand throws and strikes, while the right one moves the weapon aside.
void AddArms(AnimatorController& arms) {
    auto& left = arms.Layer("Layer Actions Arm Left");
    left.State("Nothing");
    auto lift = Make("Grenade Throw", 0.75f);
    lift->SetParameter(leftWeight, [](float t) { return 1 - Stay(t, 0, 0.1f, 0.85f, 1); });
    lift->Turn(leftArm, [](float t) {
        return Vector3(6, -4, 0) * Stay(t, 0, 0.35f, 0.42f, 0.55f) +
               Vector3(-14, 14, 0) * Stay(t, 0.42f, 0.55f, 0.75f, 1);
    });
    lift->Turn(leftFore, [](float t) { return Vector3(-58, 10, 0) * Stay(t, 0, 0.35f, 0.42f, 0.55f); });
    ShowGrenade(*lift, [](float t) { return t < 0.5f ? 1 : 0; });
    lift->Call(0.38f, "OnGrenade");
    lift->Call(0.72f, "OnAnimationEndedGrenadeThrow");
    left.State("Grenade Throw", lift)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::GrenadeThrow; })
        .To("Nothing")
        .After(1)
        .Fade(0.05f);
    auto strike = Make("Knife Attack", 0.55f);
    strike->SetParameter(leftWeight, [](float t) { return 1 - Stay(t, 0, 0.1f, 0.85f, 1); });
    strike->Turn(leftArm, [](float t) {
        return Vector3(-10, -10, 0) * Stay(t, 0, 0.2f, 0.25f, 0.45f) +
               Vector3(-8, 26, 0) * Stay(t, 0.25f, 0.5f, 0.7f, 1);
    });
    strike->Turn(leftFore, [](float t) { return Vector3(-24, -16, 0) * Stay(t, 0, 0.2f, 0.3f, 0.5f); });
    strike->Call(0.01f, "OnSetActiveKnife", 1);
    strike->Call(0.5f, "OnSetActiveKnife", 0);
    strike->Call(0.53f, "OnAnimationEndedMelee");
    left.State("Knife Attack", strike)
        .Script<PlaySoundCharacterBehaviour>([](auto& sound) { sound.soundType = Sound::Melee; })
        .To("Nothing")
        .After(1)
        .Fade(0.05f);

    auto& right = arms.Layer("Layer Actions Arm Right");
    right.State("Nothing");
    for (const auto& [name, length] : {std::pair("Grenade Throw", 0.75f), std::pair("Knife Attack", 0.55f)}) {
        auto aside = Make(name, length);
        aside->Move(held, [](float t) { return Vector3(0.05f, -0.05f, -0.03f) * Stay(t, 0, 0.25f, 0.7f, 1); });
        aside->Turn(held, [](float t) { return Vector3(10, 14, -12) * Stay(t, 0, 0.25f, 0.7f, 1); });
        right.State(name, aside).To("Nothing").After(1).Fade(0.05f);
    }
}

}  // namespace

AnimatorControllerRef MakeArmsController(const ArmsStyle& style) {
    auto arms = std::make_shared<AnimatorController>();
    for (const char* flag : {"Aim", "Running", "Crouching", "Leaning", "Reloading", "Inspecting", "Meleeing",
                             "Grenading", "Bolt Action", "Holstering", "Holstered", "Lowered", "Stop"})
        arms->Bool(flag);
    for (const char* number :
         {"Leaning Input", "Alpha Action Offset", leftWeight, rightWeight, "Aiming", "Movement", "Leaning Forward",
          "Aiming Speed Multiplier", "Turning", "Horizontal", "Vertical", "Play Rate Locomotion Forward",
          "Play Rate Locomotion Sideways", "Play Rate Locomotion Backwards", "Play Rate Locomotion"})
        arms->Float(number);
    AddLocomotion(*arms, style.hold == ArmsStyle::Hold::Claws);
    AddHolster(*arms);
    AddActions(*arms, style);
    AddShots(*arms, style);
    AddArms(*arms);
    return arms;
}

AnimatorControllerRef MakeWeaponController() {
    static const AnimatorControllerRef shared = [] {
        auto weapon = std::make_shared<AnimatorController>();
        weapon->Bool("Reloading").Bool("Slide Back");
        const auto back = [](const Clip& clip, const AnimationClip::Part& part) {
            clip->Move("Slide", [part](float t) { return Vector3(0, 0, -0.05f) * part(t); });
            clip->Move("Bolt", [part](float t) { return Vector3(0, 0, -0.07f) * part(t); });
        };
        const auto still = Make("Closed", 1, true);
        back(still, [](float) { return 0; });
        const auto open = Make("Open", 1, true);
        open->Move("Slide", [](float) { return Vector3(0, 0, -0.05f); });
        const auto fire = Make("Fire", 0.12f);
        back(fire, [](float t) { return Stay(t, 0, 0.3f, 0.4f, 1); });
        const auto bolt = Make("Bolt Action", 0.55f);
        back(bolt, [](float t) { return Stay(t, 0.2f, 0.45f, 0.5f, 0.8f); });

        auto& layer = weapon->Layer("Base Layer");
        layer.State("Closed", still).To("Open").When("Slide Back").Fade(0.03f);
        layer.State("Open", open).To("Closed").Unless("Slide Back").Fade(0.05f);
        layer.State("Fire", fire).To("Closed").After(1).Fade(0);
        layer.State("Bolt Action", bolt).To("Closed").After(1).Fade(0);
        for (const char* reload : {"Reload", "Reload Open"}) layer.State(reload, still).To("Closed").After(1).Fade(0);
        // The slide stays open until the new magazine is in.
        layer.State("Reload Empty", open).To("Closed").Unless("Slide Back").Fade(0.05f);
        return weapon;
    }();
    return shared;
}

}  // namespace game::Ombrevo::Kestrune
