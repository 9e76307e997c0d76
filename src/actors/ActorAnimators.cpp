/*
 * Builds the animator controllers of actors in code. Clips are functions of time, gathered in an
 * ActorClips, which MakeController wires into states and transitions. PersonAnimator fills it with
 * humanoid moves and CreatureAnimator with moves derived from the names of a model's parts; both
 * add the clips for power, special and rush last, so people and creatures answer to the same
 * triggers. ToolsAnimator has a small controller of its own. Finished controllers stay in static
 * variables and are handed out again for the same kind of actor.
 */
#include "actors/ActorAnimators.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "actors/FightingAniamtionsController.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/Transform.h"
#include "engine/math/MathHelpers.h"

namespace game {

namespace {

// The triggers and states attack0 to attack3 follow from this number. PersonAnimator lists its
// blows one by one, so a higher number needs more of them there.
constexpr int Attacks = 4;

// The set of clips that MakeController needs. superPower, special and rush must be set by then, as
// it reads whether they loop without checking for null.
struct ActorClips {
    AnimationClipRef idle, walk, run, agony, electric, death, superPower, special, getUpFromBack, getUpFromBelly, hit;
    AnimationClipRef hug, glare, shoot, rush;
    std::array<AnimationClipRef, 3> dances;
    std::array<AnimationClipRef, Attacks> attacks;  // each a second long, with the blow near the beginning
    float walkSpeed, runSpeed;                      // metres a second
};

// States, transitions and triggers find each other by name, so a name has to be spelled alike in
// State, To and FromAny, and in Trigger and When.
AnimatorControllerRef MakeController(const ActorClips& clips) {
    auto controller = std::make_shared<AnimatorController>();
    for (const char* trigger :
         {"Idle", "Run", "Fight", "Death", "SuperPower", "Special", "Rush", "Electric", "Agony", "Hit", "loco",
          "OnFire", "Hug", "Glare", "Shoot", "Dance1", "Dance2", "Dance3", "exitFromFight"})
        controller->Trigger(trigger);
    for (int i = 0; i < Attacks; ++i) controller->Trigger("attack" + std::to_string(i));
    // AttackPace starts at 1, because the attack states take their speed from it and should play
    // at their normal pace until somebody sets it.
    controller->Float("Speed").Float("Blend").Float("AttackPace", 1).Bool("inFightLayer");
    controller->Float("Forward").Float("Turn").Float("Jump").Float("JumpLeg").Bool("Crouch").Bool("OnGround", true);

    AnimatorLayer& base = controller->Layer("Base Layer");
    base.State("mixamo_com_idle", clips.idle);
    // The three moving states mix the same clips by different parameters. Speed is in metres a
    // second, with each clip placed at the speed it was made for; Blend and Forward run from 0 to
    // 1.
    base.State("mixamo_com_run")
        .Blend("Speed", {{clips.idle, 0}, {clips.walk, clips.walkSpeed}, {clips.run, clips.runSpeed}});
    base.State("Locomotion").Blend("Blend", {{clips.idle, 0}, {clips.walk, 0.4f}, {clips.run, 1}});
    base.State("Grounded.Grounded").Blend("Forward", {{clips.idle, 0}, {clips.walk, 0.5f}, {clips.run, 1}});
    base.State("mixamo_com_dead", clips.death);
    base.State("Agony", clips.agony).Script<FightingAnimState>();
    base.State("Electric", clips.electric).Script<FightingAnimState>();
    // A clip that loops has no exit of its own: it goes on until another state begins.
    for (const auto& [name, clip] : {std::pair("SuperPower", clips.superPower), std::pair("Special", clips.special)}) {
        AnimatorState& state = base.State(name, clip);
        // Without this way out, a clip that doesn't loop would stay in its last pose until some
        // trigger came.
        if (!clip->loops) state.To("mixamo_com_idle").After(0.97f);
        base.FromAny(name).When(name);
    }
    AnimatorState& rush = base.State("Rush", clips.rush);
    // The same rule as for the two states above, except that a rush ends in running and not in
    // idling.
    if (!clips.rush->loops) rush.To("mixamo_com_run").After(0.97f);
    base.FromAny("Rush").When("Rush");
    base.State("GetUp.GetUpFromBack", clips.getUpFromBack).To("mixamo_com_idle").After(0.97f);
    base.State("GetUp.GetUpFromBelly", clips.getUpFromBelly).To("mixamo_com_idle").After(0.97f);

    // Fight is the hub of the blows. The triggers attack0 to attack3 lead from here to a blow,
    // each blow returns here when its clip is over, and exitFromFight leads out to Locomotion.
    AnimatorState& fight = base.State("Fight", clips.attacks[0]).Script<FightingAniamtionsController>();
    fight.To("Locomotion").When("exitFromFight");
    for (int i = 0; i < Attacks; ++i) {
        const std::string name = "attack" + std::to_string(i);
        fight.To(name).When(name).Fade(0.08f);
        // These states are entered from Fight alone, as FromAny isn't used for them. An attack
        // trigger therefore needs the actor to be in Fight.
        base.State(name, clips.attacks[i]).SpeedFrom("AttackPace").To("Fight").After(1).Fade(0.08f);
    }

    base.State("OnFire", clips.agony);
    base.FromAny("OnFire").When("OnFire");
    base.State("Hug", clips.hug).To("mixamo_com_idle").After(1);
    base.FromAny("Hug").When("Hug");
    base.State("Glare", clips.glare);
    base.FromAny("Glare").When("Glare").Fade(0.2f);
    base.State("Shoot", clips.shoot);
    // AlsoToItself lets a second shot start the clip again while the first still plays, so that
    // each shot kicks.
    base.FromAny("Shoot").When("Shoot").Fade(0.08f).AlsoToItself();
    for (int i = 0; i < int(clips.dances.size()); ++i) {
        // The states count from 1 and the array from 0: dances[0] is Dance1.
        const std::string name = "Dance" + std::to_string(i + 1);
        base.State(name, clips.dances[i]);
        base.FromAny(name).When(name);
    }
    // These triggers work from whatever state the actor is in, so death, for one, can break off a
    // blow.
    base.FromAny("mixamo_com_dead").When("Death");
    base.FromAny("Agony").When("Agony");
    base.FromAny("Electric").When("Electric");
    base.FromAny("Fight").When("Fight").Fade(0.1f);
    base.FromAny("mixamo_com_run").When("Run").Fade(0.2f);
    base.FromAny("mixamo_com_idle").When("Idle").Fade(0.25f);
    base.FromAny("Locomotion").When("loco").Fade(0.2f);

    // The reaction to a hit moves the upper body only, whatever the legs are doing.
    AnimatorLayer& hits = controller->Layer("Hits", 0.8f, UpperBody);
    // A state without a clip, in which this layer rests between two hits.
    hits.State("Unhurt");
    hits.State("Hit", clips.hit).To("Unhurt").After(1);
    // A new hit during the reaction starts it afresh.
    hits.FromAny("Hit").When("Hit").Fade(0.05f).AlsoToItself();
    return controller;
}

// A sine that repeats once per unit of time, with the offset as a share of a round. The functions
// of clips get a time from 0 to 1 over the whole clip, so a whole factor, such as the 3 in
// Wave(time * 3), makes the end of a looping clip meet its start.
float Wave(float time, float offset = 0) { return std::sin((time + offset) * 2 * Pi); }

// --- People ---

// Adds the calls for the sound of steps: the feet come down at the start and in the middle of the clip.
std::shared_ptr<AnimationClip> WithSteps(std::shared_ptr<AnimationClip> clip) {
    // Calls are placed in seconds, unlike the functions of a clip, whose time runs from 0 to 1.
    // That is why the length comes in here.
    clip->Call(0, "StepSound").Call(clip->length / 2, "StepSound");
    return clip;
}

// Makes a clip of a second: a blow, then the guard until the next one is due. At the blow it calls "Punch", and `burst`
// if there is one: some actors have engines in their fists.
AnimationClipRef Blow(HumanMove move, std::string name, const char* burst = nullptr) {
    auto clip = HumanoidPoses::MakeClip(move, std::move(name));
    // Keeps the move's own length before the clip is stretched to a second. A move of 0.6 s is at
    // its middle at 0.3 and holds its last pose from 0.6 on.
    const float part = clip->length;
    clip->length = 1;
    clip->Body([=](float time) { return HumanoidPoses::At(move, std::min(time / part, 1.0f)); });
    // BlowLands is a share of the move, so it is multiplied by the move's length to give seconds.
    clip->Call(part * HumanoidPoses::BlowLands, "Punch");
    if (burst) clip->Call(part * HumanoidPoses::BlowLands, burst);
    return clip;
}

// Runs on the spot with its arms in the air.
HumanPose Burning(float time) {
    // Two rounds of running fit into one of the clip: at 0.75 the doubled time is 1.5, which wraps
    // to 0.5.
    HumanPose pose = HumanoidPoses::Run(Math::Repeat(time * 2, 1), {0, 0.4f});
    const HumanPose flailing = HumanoidPoses::At(HumanMove::Fall, time);
    // Bones outside the UpperBody mask keep the turns of the run, so the legs go on while the arms
    // flail.
    for (int bone = 0; bone < HumanBoneCount; ++bone)
        if (UpperBody & Bit(HumanBone(bone))) pose.turns[bone] = flailing.turns[bone];
    return pose;
}

HumanPose Trembling(float time) {
    // Both poses are frozen at 0.16 of their moves. Only the weight changes, swinging between 0
    // and 1 three times a round.
    return HumanPose::Blend(HumanoidPoses::At(HumanMove::HitFromLeft, 0.16f),
                            HumanoidPoses::At(HumanMove::HitFromRight, 0.16f), 0.5f + 0.5f * Wave(time * 3));
}

// Puts the arms round somebody who stands in front, and rocks a little.
HumanPose Hugging(float time) {
    using enum HumanBone;
    HumanPose pose = HumanoidPoses::At(HumanMove::Idle, time * 0.3f);
    // The hold grows from 0 to 1 in the first eighth of the clip and fades in the last one, 0.3 s
    // each in a hug of 2.4 s. At both ends the pose is thus plain idling, with no jump to the
    // states around it.
    const float hold = Math::SmoothStep(0, 1, std::min(time, 1 - time) * 8);
    const float rock = 4 * Wave(time * 2);
    const auto bend = [&](HumanBone bone, Vector3 degrees) {
        // Turns the bone from its idle pose towards the given angles by as much as the hold
        // allows.
        pose[bone] = Quaternion::Slerp(pose[bone], Quaternion::Euler(degrees), hold);
    };
    bend(LeftUpperArm, {-72, 34, 0});
    bend(RightUpperArm, {-72, -34, 0});
    bend(LeftLowerArm, {-30, 60, 0});
    bend(RightLowerArm, {-30, -60, 0});
    bend(Chest, {8, 0, rock});
    bend(Head, {4, 0, 14});
    return pose;
}

// Leans against the beams from its eyes, with the arms drawn back.
HumanPose Glaring(float time) {
    using enum HumanBone;
    HumanPose pose = HumanoidPoses::At(HumanMove::Idle, time);
    // Eight small shakes a round. The arms below take it with opposite signs, so they tremble as
    // mirror images.
    const float shake = 1.5f * Wave(time * 8);
    pose[Chest] = Quaternion::Euler(16, shake, 0);
    pose[Head] = Quaternion::Euler(-14, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(38, 0, -30 + shake);
    pose[RightUpperArm] = Quaternion::Euler(38, 0, 30 - shake);
    pose[LeftLowerArm] = pose[RightLowerArm] = Quaternion::Euler(-24, 0, 0);
    return pose;
}

// Holds a gun at arm's length with both hands; it kicks at first.
HumanPose Shooting(float time) {
    using enum HumanBone;
    HumanPose pose = HumanoidPoses::At(HumanMove::Idle, time * 0.2f);
    // The kick is 16 degrees at the start, 8 at a twelfth of the clip and 0 from a sixth on; max
    // keeps it from turning negative afterwards.
    const float kick = 16 * std::max(0.0f, 1 - time * 6);
    // The chest gives way to the kick: it leans 4 degrees forward when at rest and 0 at the moment
    // of the shot.
    pose[Chest] = Quaternion::Euler(4 - kick / 4, 0, 0);
    pose[RightUpperArm] = Quaternion::Euler(-86 - kick, -16, 0);
    pose[RightLowerArm] = Quaternion::Euler(-4, 0, 0);
    pose[LeftUpperArm] = Quaternion::Euler(-80 - kick, 34, 0);
    pose[LeftLowerArm] = Quaternion::Euler(-14, 10, 0);
    return pose;
}

// Three ways to move to a beat: the twist, waving arms, and hops with kicks.
HumanPose Dancing(int dance, float time) {
    using enum HumanBone;
    // Whole numbers of swings in a round, so that the looping dance closes without a jerk.
    const float beat = Wave(time * 2), half = Wave(time), quick = Wave(time * 4);
    // The legs come from the walk. The third dance steps twice as fast, and the second one also
    // swings from side to side.
    HumanPose pose =
        HumanoidPoses::Walk(Math::Repeat(time * (dance == 2 ? 2 : 1), 1), {dance == 1 ? 0.7f * half : 0, 0.25f});
    const auto bend = [&](HumanBone bone, Vector3 degrees) { pose[bone] = Quaternion::Euler(degrees); };
    if (dance == 0) {
        bend(Hips, {0, 26 * beat, 4 * half});
        // The chest turns against the hips, which makes the twist.
        bend(Chest, {4, -38 * beat, 0});
        bend(LeftUpperArm, {-40 - 25 * beat, 0, -14});
        bend(RightUpperArm, {-40 + 25 * beat, 0, 14});
        bend(LeftLowerArm, {-80, 0, 0});
        bend(RightLowerArm, {-80, 0, 0});
    } else if (dance == 1) {
        bend(LeftUpperArm, {0, 0, -150 + 24 * beat});
        // Both arms add the beat with the same sign, so they wave to the same side together
        // instead of mirroring each other.
        bend(RightUpperArm, {0, 0, 150 + 24 * beat});
        bend(Chest, {0, 0, 12 * beat});
        bend(Head, {0, 0, -10 * beat});
    } else {
        // The absolute value turns both halves of a swing into hops: four swings make eight hops a
        // round.
        pose.hips.y += 0.05f * std::abs(quick);
        bend(LeftUpperArm, {-30, 0, -50 - 30 * quick});
        bend(RightUpperArm, {-30, 0, 50 - 30 * quick});
        bend(LeftLowerArm, {-70, 0, 0});
        bend(RightLowerArm, {-70, 0, 0});
        bend(Head, {10 * quick, 0, 0});
    }
    return pose;
}

// --- Everything else ---

// Whether a model's part is of this kind, such as "Leg". Its name tells.
bool Is(const std::string& name, std::string_view kind) { return name.find(kind) != std::string::npos; }

// Makes clips for a model that isn't a person. The constructor reads the names of the parts under
// "Body", and everything else follows from these names: the gait, the parts that move, and the key
// under which a finished controller is kept.
class CreatureClips {
public:
    explicit CreatureClips(const GameObject& root) {
        const Transform* body = root.GetTransform().Find("Body");
        // Without a "Body" the list stays empty, and the model counts as one without legs or
        // wheels.
        if (!body) return;
        for (const Transform* child : body->Children()) parts.push_back(child->Name());
        for (const std::string& part : parts) {
            // The result of Is counts as 1 or 0, so this adds up the parts with "Leg" anywhere in
            // their names.
            legs += Is(part, "Leg");
            wheels += Is(part, "Wheel");
        }
    }

    // Models with the same names in the same order get the same key and may share clips, because
    // Make depends on nothing else. A slash after each name keeps neighbours apart, as in
    // "LeftLeg/RightLeg/".
    std::string Key() const {
        std::string key;
        for (const std::string& part : parts) key += part + '/';
        return key;
    }

    // Leaves superPower, special and rush empty; CreatureAnimator has to fill them in before it
    // makes the controller.
    ActorClips Make() const {
        ActorClips clips;
        clips.idle = Standing();
        clips.walk = WithSteps(Going("Walk", 0.8f, 0.6f));
        clips.run = WithSteps(Going("Run", 0.5f, 1));
        clips.walkSpeed = CreatureRunSpeed * 0.4f;
        clips.runSpeed = CreatureRunSpeed;
        clips.agony = Going("Agony", 0.3f, 1.3f);
        clips.hit = Recoiling();
        clips.hug = Lunge("Hug", 0, 0.6f);
        clips.glare = Glaring();
        clips.shoot = Kicking();
        clips.dances = {Going("Dance1", 0.9f, 0.9f), Shaking(), Going("Dance3", 0.45f, 0.7f)};
        clips.electric = Shaking();
        clips.death = Dying();
        clips.getUpFromBack = clips.getUpFromBelly = GettingUp();
        for (int i = 0; i < Attacks; ++i) {
            // The blows alternate between the two sides: -14, 14, -14 and 14 degrees. The last two
            // reach only three quarters as far.
            Clip attack = Lunge("Attack", i % 2 ? 14 : -14, i < 2 ? 1 : 0.75f);
            // Lunge is furthest forward at 0.26. Its clip lasts one second, so the share of the
            // clip and the seconds of the call are the same number.
            attack->Call(0.26f, "Punch");
            clips.attacks[i] = attack;
        }
        return clips;
    }

private:
    using Clip = std::shared_ptr<AnimationClip>;
    static Clip New(const char* name, float length, bool loops) {
        return std::make_shared<AnimationClip>(name, length, loops);
    }

    Clip Standing() const {
        Clip clip = New("Idle", 3, true);
        // The body gets a little narrower as it grows taller, and the other way round, which looks
        // like breathing.
        clip->Scale("Body", [](float t) { return Vector3(1 - 0.008f * Wave(t), 1 + 0.016f * Wave(t), 1); });
        clip->Turn("Body", [](float t) { return Vector3(0, 0, 1.6f * Wave(t, 0.2f)); });
        MoveParts(*clip, 0.12f);
        return clip;
    }

    // Makes a clip for walking or running: with two legs the body waddles from foot to foot, with more it trots,
    // without any it hops or rolls.
    Clip Going(const char* name, float length, float effort) const {
        Clip clip = New(name, length, true);
        // Wheels come before legs in both choices. A walk on four legs with an effort of 0.6 rises
        // by 0.07 * 0.6 = 0.042 and sways by 2 * 0.6 = 1.2 degrees.
        const float rise = (wheels      ? 0.02f
                            : legs == 0 ? 0.45f
                            : legs <= 2 ? 0.16f
                                        : 0.07f) *
                           effort,
                    sway = wheels      ? 1
                           : legs == 2 ? 9
                           : legs      ? 2
                                       : 4;
        const float leap = legs + wheels == 0 ? 1 : 2;  // hops in one round of the clip
        // The absolute value of the sine gives one arc for each hop and touches 0 between them, so
        // the body never sinks below its place.
        clip->Move("Body", [=](float t) { return Vector3(0, rise * std::abs(std::sin(t * leap * Pi)), 0); });
        clip->Turn("Body",
                   [=](float t) { return Vector3(5 * effort + 3 * Wave(t * leap, 0.1f), 0, sway * effort * Wave(t)); });
        for (const std::string& part : parts) {
            // One full turn a round, so the wheel ends where it began and the loop shows no jump.
            if (Is(part, "Wheel")) clip->Turn("Body/" + part, [](float t) { return Vector3(360 * t, 0, 0); });
            if (!Is(part, "Leg")) continue;
            const bool left = Is(part, "Left"), back = Is(part, "Back") || Is(part, "Hind");
            // The left front and right back legs get phase 0, the other two half a round, so legs
            // on a diagonal swing together as in a trot. With just two legs, left and right take
            // turns.
            const float phase = left != back ? 0 : 0.5f;
            clip->Turn("Body/" + part, [=](float t) { return Vector3(-34 * effort * Wave(t, phase), 0, 0); });
        }
        MoveParts(*clip, effort);
        return clip;
    }

    // Moves arms, wings, tail and head with this effort; rotors and saws spin all the time.
    void MoveParts(AnimationClip& clip, float effort) const {
        // Rounded to full turns, so that a looping clip closes: about two a second, which makes 6
        // turns in the 3 s of "Idle". At least one turn remains for very short clips.
        const float spin = 360 * std::max(1.0f, std::round(clip.length * 2));  // degrees a round of the clip
        for (const std::string& part : parts) {
            // Parts without "Left" in their names count as right, even those in the middle.
            const float side = Is(part, "Left") ? -1 : 1;
            const std::string path = "Body/" + part;
            // TailRotor has to be tested before Rotor and Tail, as its name contains both and the
            // first match wins.
            if (Is(part, "Saw") || Is(part, "TailRotor"))
                clip.Turn(path, [=](float t) { return Vector3(spin * t, 0, 0); });
            else if (Is(part, "Rotor"))
                clip.Turn(path, [=](float t) { return Vector3(0, spin * t, 0); });
            else if (Is(part, "Arm"))
                clip.Turn(path, [=](float t) { return Vector3(28 * effort * side * Wave(t), 0, 0); });
            else if (Is(part, "Wing"))
                clip.Turn(path, [=](float t) { return Vector3(0, 0, side * 40 * effort * Wave(t * 2)); });
            else if (Is(part, "Tail"))
                clip.Turn(path, [=](float t) { return Vector3(0, 22 * effort * Wave(t), 0); });
            else if (Is(part, "Head") || Is(part, "Neck"))
                clip.Turn(path, [=](float t) { return Vector3(6 * effort * Wave(t * 2), 5 * effort * Wave(t), 0); });
        }
    }

    // Makes a clip of a blow: the body draws back, throws itself forward and settles again.
    static Clip Lunge(const char* name, float side, float effort) {
        Clip clip = New(name, 1, false);
        // How far the body is thrown forward. It draws back to -0.35 by 0.14, shoots forward to 1
        // by 0.26, stays there until 0.3 and is back at 0 by 0.65. At 0.2, halfway through the
        // throw, it is 0.325.
        const auto reach = [=](float t) {
            if (t < 0.14f) return -0.35f * Math::SmoothStep(0, 1, t / 0.14f);
            if (t < 0.26f) return Math::Lerp(-0.35f, 1, (t - 0.14f) / 0.12f);
            return 1 - Math::SmoothStep(0, 1, (t - 0.3f) / 0.35f);
        };
        clip->Move("Body", [=](float t) {
            const float now = reach(t);
            // max lifts the body only while it is in front of its place and not while it draws
            // back.
            return Vector3(0, 0.12f * std::max(now, 0.0f), 0.3f * effort * now);
        });
        clip->Turn("Body", [=](float t) {
            const float now = reach(t);
            return Vector3(20 * effort * now, side * now, 0);
        });
        return clip;
    }

    static Clip Shaking() {
        Clip clip = New("Electric", 0.25f, true);
        // The factors 3 and 2 give the two axes different rhythms, which looks irregular, yet both
        // fit the round and the loop closes.
        clip->Turn("Body", [](float t) { return Vector3(4 * Wave(t * 3), 0, 7 * Wave(t * 2)); });
        return clip;
    }

    Clip Glaring() const {
        Clip clip = New("Glare", 0.8f, true);
        clip->Turn("Body", [](float t) { return Vector3(7 + 1.5f * Wave(t * 4), 0, 1.5f * Wave(t * 5)); });
        MoveParts(*clip, 0.3f);
        return clip;
    }

    // Makes a clip of a shot that kicks the body back a little. It lasts longer than the pause between two shots, as
    // rotors stand still at its end.
    Clip Kicking() const {
        Clip clip = New("Shoot", 4, false);
        // The kick is gone after a twentieth of the clip, which is 0.2 s of its 4; after 0.1 s
        // half of it is left.
        const auto kick = [](float t) { return std::max(0.0f, 1 - t * 20); };
        clip->Move("Body", [=](float t) { return Vector3(0, 0, -0.12f * kick(t)); });
        clip->Turn("Body", [=](float t) { return Vector3(-9 * kick(t), 0, 0); });
        MoveParts(*clip, 0.12f);
        return clip;
    }

    static Clip Recoiling() {
        Clip clip = New("Hit", 0.35f, false);
        // The body starts and ends upright. The factor 1 - t moves the peak before the middle, so
        // it jerks back quickly and returns more slowly.
        clip->Turn("Body", [](float t) { return Vector3(-16 * std::sin(t * Pi) * (1 - t), 0, 0); });
        return clip;
    }

    static Clip Dying() {
        Clip clip = New("Death", 0.8f, false);
        // The square makes the fall start slowly and gather speed: 33 degrees at half time, 88 at
        // the end.
        clip->Turn("Body", [](float t) { return Vector3(0, 0, 88 * t * t * (1 + 0.5f * std::sin(t * Pi))); });
        return clip;
    }

    static Clip GettingUp() {
        Clip clip = New("GetUp", 0.8f, false);
        // Starts at the 88 degrees at which Dying ends, so a body on its side rises without a
        // jump.
        clip->Turn("Body", [](float t) { return Vector3(0, 0, 88 * (1 - Math::SmoothStep(0, 1, t))); });
        return clip;
    }

    std::vector<std::string> parts;
    int legs = 0, wheels = 0;
};

}  // namespace

AnimatorControllerRef PersonAnimator(const ActorPoses& poses) {
    // The clips that don't depend on the poses are made once, in the first call, and shared by the
    // controllers of all people.
    static const ActorClips common = [] {
        using enum HumanMove;
        const auto clip = [](HumanMove move, const char* name) { return HumanoidPoses::MakeClip(move, name); };
        ActorClips clips;
        clips.idle = clip(Idle, "Idle");
        clips.walk = WithSteps(clip(Walk, "Walk"));
        clips.run = WithSteps(clip(Run, "Run"));
        // The speeds are taken from the clips themselves, so that the blend by Speed picks the
        // clip whose steps fit the ground covered.
        clips.walkSpeed = clips.walk->rootVelocity.z;
        clips.runSpeed = clips.run->rootVelocity.z;
        auto agony = std::make_shared<AnimationClip>("Agony", 0.9f, true);
        agony->Body(Burning);
        clips.agony = agony;
        auto electric = std::make_shared<AnimationClip>("Electric", 0.4f, true);
        electric->Body(Trembling);
        clips.electric = electric;
        clips.death = clip(DieOnBack, "Death");
        clips.hit = clip(HitFromLeft, "Hit");
        auto hug = std::make_shared<AnimationClip>("Hug", 2.4f);
        hug->Body(Hugging);
        clips.hug = hug;
        auto glare = std::make_shared<AnimationClip>("Glare", 1.6f, true);
        glare->Body(Glaring);
        clips.glare = glare;
        auto shoot = std::make_shared<AnimationClip>("Shoot", 1);
        shoot->Body(Shooting);
        clips.shoot = shoot;
        for (int i = 0; i < int(clips.dances.size()); ++i) {
            auto dance = std::make_shared<AnimationClip>("Dance" + std::to_string(i + 1), 1.6f, true);
            // Captures i by value, as the clip calls this function long after the loop has ended.
            dance->Body([i](float time) { return Dancing(i, time); });
            clips.dances[i] = dance;
        }
        clips.getUpFromBack = clip(GetUpFromBack, "GetUpFromBack");
        clips.getUpFromBelly = clip(GetUpFromBelly, "GetUpFromBelly");
        // The order decides which trigger starts which blow: attack0 is the right punch, attack3
        // the slam. The kick has no burst, as no fist is in it.
        clips.attacks = {Blow(PunchRight, "PunchRight", "EmitRight"), Blow(PunchLeft, "PunchLeft", "EmitLeft"),
                         Blow(Kick, "Kick"), Blow(Slam, "Slam", "EmitBoth")};
        return clips;
    }();
    // The map has no lock, so calls must not come from two threads at the same time.
    static std::map<std::string, AnimatorControllerRef> made;  // by the names of the poses
    // A key that is new gets an empty entry here, which the last line fills. The reference stays
    // valid, because a std::map doesn't move its entries.
    AnimatorControllerRef& controller = made[poses.power + '/' + poses.special + '/' + poses.rush];
    if (controller) return controller;
    // Copies the references and not the clips, so controllers differ in the three clips below and
    // share the rest.
    ActorClips clips = common;
    clips.superPower = PersonPose(poses.power, "SuperPower", "CastAttack");
    clips.special = PersonPose(poses.special, "Special", "OnSpecialAttackTrigger");
    clips.rush = PersonPose(poses.rush, "Rush", "OnSpecialAttackTrigger");
    return controller = MakeController(clips);
}

AnimatorControllerRef CreatureAnimator(const GameObject& root, const ActorPoses& poses) {
    static std::map<std::string, AnimatorControllerRef> made;  // by the parts that move, and the poses
    // The parts are read on each call, even when the controller exists already, because the key is
    // made from them.
    const CreatureClips own(root);
    // leaves belongs to the key as it changes the death clip; otherwise creatures that stay and
    // creatures that leave would share one controller.
    AnimatorControllerRef& controller =
        made[own.Key() + '/' + poses.power + '/' + poses.special + '/' + poses.rush + (poses.leaves ? "/leaves" : "")];
    if (controller) return controller;
    ActorClips clips = own.Make();
    clips.superPower = CreaturePose(poses.power, "SuperPower", "CastAttack");
    clips.special = CreaturePose(poses.special, "Special", "OnSpecialAttackTrigger");
    clips.rush = CreaturePose(poses.rush, "Rush", "OnSpecialAttackTrigger");
    if (poses.leaves) {
        auto death = std::make_shared<AnimationClip>(*clips.death);
        // Placed at the very end of the clip, so the call comes when the body has finished
        // falling.
        death->Call(death->length, "OnDeathAnimationFinished");
        clips.death = death;
    }
    return controller = MakeController(clips);
}

AnimatorControllerRef ToolsAnimator() {
    static const AnimatorControllerRef made = [] {
        auto strike = std::make_shared<AnimationClip>("Strike", 0.8f);
        // Each tool strikes for 0.55 of the clip, the left one from 0 and the right one from 0.45,
        // so the right sets out just before the left is back.
        for (const auto& [tool, start] : {std::pair("LeftTool", 0.0f), {"RightTool", 0.45f}}) {
            const auto part = [start = start](float t) {
                // Half a sine: 0 before the tool's turn, 1 in the middle of it and 0 again after
                // it. clamp keeps the tool at rest outside its turn.
                return std::sin(std::clamp((t - start) / 0.55f, 0.0f, 1.0f) * Pi);
            };
            strike->Move(tool, [part](float t) { return Vector3(0, 0.1f, 0.5f) * part(t); });
            strike->Turn(tool, [part](float t) { return Vector3(-35 * part(t), 0, 0); });
        }
        auto controller = std::make_shared<AnimatorController>();
        controller->Trigger("Fight");
        AnimatorLayer& layer = controller->Layer("Base Layer");
        layer.State("Idle", std::make_shared<AnimationClip>("Rest", 1.0f, true));
        layer.State("Fight", strike).To("Idle").After(1);
        // A new trigger during a strike starts it again from the beginning.
        layer.FromAny("Fight").When("Fight").Fade(0.05f).AlsoToItself();
        return controller;
    }();
    return made;
}

}  // namespace game
