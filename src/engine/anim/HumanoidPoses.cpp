/*
 * Works out the poses of a person from hand-written figures, in which trunk and arms are angles
 * and feet are places on the ground. FigureAt picks the figure for a moment: repeating movements
 * come from waves, single ones from a Script that blends between key figures. Build turns a figure
 * into bone rotations, solves the legs and lifts whatever would sink into the ground. At reads
 * from tables of such poses, filled on the first use of a movement, while Walk and Run build
 * theirs on every call because their direction varies. MakeClip wraps At in a clip and gives
 * walking and running their speed.
 */
#include "engine/anim/HumanoidPoses.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <deque>

#include "engine/math/MathHelpers.h"

namespace engine::HumanoidPoses {

namespace {

using enum HumanBone;

// Degrees. At 0 an arm hangs straight down.
struct Arm {
    // Brace lists fill the members in this order: forward, out, twist, elbow, wrist. The angles
    // are relative to the arm's own side, so the same numbers serve left and right. A negative
    // forward swings the arm back. The defaults are a relaxed arm, not zeros.
    float forward = 0, out = 7;
    float twist = 10;  // turns the elbow so that the forearm bends inwards
    float elbow = 14;
    float wrist = 0;
};

// Brace lists read foot, pitch, yaw, free, thigh, knee, spread. Foot x and yaw are signed along
// the body's axes, while spread is outwards on either side.
struct Leg {
    Vector3 foot;  // place of the foot, from its place at rest. With a pitch it rolls on its toes or its heel.
    float pitch = 0, yaw = 0;
    // A leg in the air or on the floor is bent by angles instead.
    float free = 0;  // 0 to 1
    // Degrees that count in proportion to free. At 1 they replace foot and yaw entirely, and pitch
    // is then measured from the shin instead of the ground.
    float thigh = 0, knee = 0, spread = 0;
};

// A pose in numbers that are easy to write: the body by angles, the feet by where they stand. Turns are Euler angles.
struct Figure {
    Vector3 hips, hipsTurn, spine, chest, neck, head;
    Arm left, right;
    Leg leftLeg, rightLeg;
};

// Everything in a figure is a number that can be blended.
using Numbers = std::array<float, sizeof(Figure) / sizeof(float)>;

// Blends number by number, so Euler angles pass through all values between. In Jump the arms go
// from -48 to 146 and are at 49 halfway, in front of the body; the shortest rotation would take
// them round behind. The bit_cast needs Figure to stay a plain block of floats: another 4-byte
// type would still compile but be blended as a float.
Figure Mix(const Figure& a, const Figure& b, float t) {
    auto mixed = std::bit_cast<Numbers>(a);
    const auto other = std::bit_cast<Numbers>(b);
    for (size_t i = 0; i < mixed.size(); ++i) mixed[i] += (other[i] - mixed[i]) * t;
    return std::bit_cast<Figure>(mixed);
}

// Reflects the figure across the plane between left and right. Turns about x (leaning, nodding)
// stay as they are, while those about y and z change sign. Arms only swap, because PlaceArm
// applies the side; legs also need foot x and yaw negated, because these are signed along the
// body's axes.
Figure Mirrored(Figure figure) {
    for (Vector3* turn : {&figure.hipsTurn, &figure.spine, &figure.chest, &figure.neck, &figure.head}) {
        turn->y = -turn->y;
        turn->z = -turn->z;
    }
    figure.hips.x = -figure.hips.x;
    std::swap(figure.left, figure.right);
    std::swap(figure.leftLeg, figure.rightLeg);
    for (Leg* leg : {&figure.leftLeg, &figure.rightLeg}) {
        leg->foot.x = -leg->foot.x;
        leg->yaw = -leg->yaw;
    }
    return figure;
}

constexpr float LegPart = 0.32f;  // thigh and shin are equally long
// Slightly less than 0.64 m, so a standing leg keeps a bend of almost 9 degrees. It also keeps the
// argument of acos in PlaceLeg below 1.
constexpr float LongestLeg = 2 * LegPart * 0.997f;
// The points of the sole that carry the weight, from the ankle.
constexpr Vector3 Toes{0, -0.10f, 0.14f}, Heel{0, -0.10f, -0.06f};

Vector3 PlaceOf(HumanBone bone) { return Info(bone).position; }

// side is -1 for the left arm and 1 for the right. The turns apply from right to left: first the
// twist about the hanging arm's own axis, then outwards, then forwards. Another order would let
// the twist swing the whole arm.
void PlaceArm(HumanPose& pose, const Arm& arm, float side, HumanBone upper, HumanBone lower, HumanBone hand) {
    pose[upper] = Quaternion::Euler(-arm.forward, 0, 0) * Quaternion::Euler(0, 0, side * arm.out) *
                  Quaternion::Euler(0, -side * arm.twist, 0);
    pose[lower] = Quaternion::Euler(-arm.elbow, 0, 0);
    pose[hand] = Quaternion::Euler(-arm.wrist, 0, 0);
}

// Finds the thigh, shin and foot turns that put the ankle where the figure wants it, then blends
// them with the free angles. pose[Hips] must be set before, because the hip joint hangs on it, and
// hips is the place of the hips from the ground, not from rest.
void PlaceLeg(HumanPose& pose, Vector3 hips, const Leg& leg, float side, HumanBone upper, HumanBone lower,
              HumanBone foot) {
    const Quaternion turn = pose[Hips];
    const Quaternion facing = Quaternion::Euler(0, leg.yaw, 0);
    const Quaternion standing = facing * Quaternion::Euler(leg.pitch, 0, 0);
    const Vector3 joint = hips + turn * PlaceOf(upper);
    // The sum of the rest positions puts the ankle 0.80 - 0.06 - 0.32 - 0.32 = 0.10 m above the
    // ground. It ignores the moved hips on purpose: a planted foot stays put while the body sways
    // over it.
    Vector3 ankle = PlaceOf(Hips) + PlaceOf(upper) + PlaceOf(lower) + PlaceOf(foot) + leg.foot;
    const Vector3 support = leg.pitch > 0 ? Toes : Heel;
    // Moves the ankle so that the supporting point of the sole stays where it was before the
    // pitch. With a pitch of 24 the toes hold still and the ankle goes up by about 0.048 m and
    // forward by about 0.053 m.
    ankle += facing * support - standing * support;
    const Vector3 way = ankle - joint;
    // If the foot is out of reach the leg only points towards it. The lower bound limits how far
    // the knee folds.
    const float reach = Math::Clamp(way.Length(), 0.1f, LongestLeg);
    // Thigh, shin and the line from hip to ankle form a triangle with two equal sides, so half the
    // knee angle has the cosine reach / 0.64. A reach of 0.554 m gives 2 * 30 = 60 degrees.
    const float knee = 2 * std::acos(reach / (2 * LegPart)) * RadiansToDegrees;
    // Points the leg at the ankle, then turns the thigh forward by half the knee angle. The shin
    // turns back by the whole angle, which brings the ankle onto the line again. facing makes the
    // knee point the way the foot does.
    const Quaternion thigh =
        Quaternion::FromToRotation(Vector3::Down, way) * facing * Quaternion::Euler(-knee / 2, 0, 0);
    const Quaternion shin = Quaternion::Euler(knee, 0, 0);

    const Quaternion freeThigh = Quaternion::Euler(-leg.thigh, 0, 0) * Quaternion::Euler(0, 0, side * leg.spread);
    // thigh was found in the space of the body, but a bone's turn is relative to its parent, so
    // the turn of the hips is taken out. freeThigh is already relative to the hips.
    pose[upper] = Quaternion::Slerp(turn.Inverse() * thigh, freeThigh, leg.free);
    pose[lower] = Quaternion::Slerp(shin, Quaternion::Euler(leg.knee, 0, 0), leg.free);
    // Undoing the turns of the leg keeps the sole at its own pitch to the ground, however the knee
    // is bent.
    pose[foot] = Quaternion::Slerp((thigh * shin).Inverse() * standing, Quaternion::Euler(leg.pitch, 0, 0), leg.free);
}

// Metres by which the body would sink into the ground.
float DepthOf(const HumanPose& pose) {
    constexpr struct {
        HumanBone bone;
        Vector3 point;
        float radius;
    } points[] = {
        {LeftFoot, Toes, 0},
        {LeftFoot, Heel, 0},
        {RightFoot, Toes, 0},
        {RightFoot, Heel, 0},
        {LeftLowerLeg, {}, 0.07f},
        {RightLowerLeg, {}, 0.07f},
        {LeftHand, {0, -0.06f, 0}, 0.06f},
        {RightHand, {0, -0.06f, 0}, 0.06f},
        {LeftLowerArm, {}, 0.05f},
        {RightLowerArm, {}, 0.05f},
        {Hips, {}, 0.12f},
        {Chest, {0, 0.1f, 0}, 0.13f},
        {Head, {0, 0.23f, 0}, 0.22f},
    };
    // One pass is enough because in HumanBones a parent stands before its children. A new bone has
    // to keep that order.
    std::array<Pose, HumanBoneCount> places;
    places[0] = {PlaceOf(Hips) + pose.hips, pose[Hips]};
    for (int i = 1; i < HumanBoneCount; ++i) {
        const Pose& parent = places[int(HumanBones[i].parent)];
        places[i] = {parent.position + parent.rotation * HumanBones[i].position, parent.rotation * pose.turns[i]};
    }
    // Starting at ground level means the result is never negative: a body in the air is not pulled
    // down. A point 0.10 m high with a radius of 0.12 gives a depth of 0.02.
    float lowest = 0;
    for (const auto& part : points) {
        const Pose& place = places[int(part.bone)];
        lowest = std::min(lowest, (place.position + place.rotation * part.point).y - part.radius);
    }
    return -lowest;
}

// Sets all bones, in an order that matters: the hips turn before the legs, which read it, and
// DepthOf last, because it needs the complete pose.
HumanPose Build(const Figure& figure) {
    HumanPose pose;
    pose[Hips] = Quaternion::Euler(figure.hipsTurn);
    pose[Spine] = Quaternion::Euler(figure.spine);
    pose[Chest] = Quaternion::Euler(figure.chest);
    pose[Neck] = Quaternion::Euler(figure.neck);
    pose[Head] = Quaternion::Euler(figure.head);
    PlaceArm(pose, figure.left, -1, LeftUpperArm, LeftLowerArm, LeftHand);
    PlaceArm(pose, figure.right, 1, RightUpperArm, RightLowerArm, RightHand);
    pose.hips = figure.hips;
    const Vector3 hips = PlaceOf(Hips) + figure.hips;
    PlaceLeg(pose, hips, figure.leftLeg, -1, LeftUpperLeg, LeftLowerLeg, LeftFoot);
    PlaceLeg(pose, hips, figure.rightLeg, 1, RightUpperLeg, RightLowerLeg, RightFoot);
    // Lifts the whole body, feet included. The legs are already solved, so they keep their bend
    // and a planted foot rises as well.
    pose.hips.y += DepthOf(pose);
    return pose;
}

// A sine that repeats whenever time grows by 1. A positive offset runs ahead and a negative one
// trails behind, which is how one part of the body follows another.
float Wave(float time, float offset = 0) { return std::sin((time + offset) * 2 * Pi); }

// --- Movements that repeat ---

Figure Standing() {
    // The hips drop by 0.012 m so that the legs are not stretched: about 0.628 of 0.64 m remain
    // between hip and ankle, which bends the knees by about 22 degrees.
    Figure figure;
    figure.hips = {0, -0.012f, 0};
    figure.leftLeg.foot.x = -0.015f;
    figure.rightLeg.foot.x = 0.015f;
    figure.leftLeg.yaw = -9;
    figure.rightLeg.yaw = 9;
    return figure;
}

// Breathes four times while the weight goes from one leg to the other and back, and looks about.
Figure Idle(float t) {
    Figure figure = Standing();
    // The factors of t in these waves must be whole numbers, here 1, 2 and 4, or the pose would
    // jump when the loop starts again.
    const float weight = Wave(t), late = Wave(t, -0.05f), breath = Wave(t * 4);
    figure.hips += Vector3(0.032f * weight, -0.012f - 0.006f * std::abs(weight) + 0.004f * breath, 0);
    figure.hipsTurn = {1, 3 * weight, -2.5f * weight};
    // Spine and chest lean against the tilt of the hips, a little later. Sideways, the factors
    // -2.5 + 2.5 + 1.5 - 1.5 from hips to neck cancel out, so the head stays about level while the
    // hips sway.
    figure.spine = {1 + 0.6f * breath, -2 * late, 2.5f * late};
    figure.chest = {1 - 1.5f * breath, -2 * late, 1.5f * late};
    figure.neck = {-1, 0, -1.5f * late};
    const float looks = Wave(t, -0.12f) + 0.5f * Wave(t * 2, 0.2f);
    figure.head = {-1 + 2 * Wave(t * 2, 0.4f) + breath, 9 * looks, 2 * Wave(t, 0.3f)};
    figure.left = {2 + 3 * Wave(t, -0.1f), 9 + 1.5f * breath, 12, 16 + 3 * Wave(t, -0.16f), 6};
    figure.right = {2 - 3 * Wave(t, -0.12f), 9 + 1.5f * breath, 12, 16 - 3 * Wave(t, -0.18f), 6};
    return figure;
}

struct Gait {
    float stance;  // share of a cycle for which a foot stands on the ground
    float reach;   // metres from the body to a foot that is farthest ahead of it or behind it
    float lift;    // metres by which a foot is lifted on its way forward
    float heel;    // largest pitch of the foot in degrees, just after it has left the ground
};
// A stance below 0.5 leaves moments with no foot on the ground: two times 0.36 covers 0.72 of a
// running cycle. Two times 0.6 makes 1.2, so for 0.2 of a walking cycle both feet stand.
constexpr Gait walking{0.6f, 0.27f, 0.09f, 34}, running{0.36f, 0.34f, 0.26f, 62};

// Returns the metres that the body moves in one cycle, which is a step of each foot.
constexpr float RoundOf(const Gait& gait) { return 2 * gait.reach / gait.stance; }

// Gives the leg at a time in the foot's own cycle, which starts as the foot comes down. way is the
// direction, x to the right and y ahead, with a length of at most 1; only size is clamped here, so
// Walk and Run shorten longer ones first. A zero way leaves the foot at rest.
Leg Step(const Gait& gait, float time, Vector2 way) {
    const float t = Math::Repeat(time, 1), size = Math::Clamp01(way.Length());
    // The pitch at lift-off, 0.6 of the largest. Both branches use it, so the pitch does not jump
    // when the stance ends. Likewise the swing ends at -12, where the next stance begins.
    const float leaves = gait.heel * 0.6f;
    Leg leg;
    float along;
    if (t < gait.stance) {
        const float part = t / gait.stance;
        // Goes evenly from 1, farthest ahead, to -1. It has to be linear, because the ground
        // passes at a constant speed.
        along = 1 - 2 * part;
        // The foot comes down on the heel and leaves the ground with the toes.
        leg.pitch = -12 * Math::Clamp01(1 - part * 6) + Math::SmoothStep(0, leaves, (part - 0.6f) / 0.4f);
    } else {
        // The foot leaves and meets the ground with much of the ground's speed.
        const float part = (t - gait.stance) / (1 - gait.stance);
        // The standing foot's speed, measured in swing time, would be -2 * (1 - stance) / stance,
        // so 1.3 keeps 65 percent of it.
        const float speed = -1.3f * (1 - gait.stance) / gait.stance;
        // The first term eases from -1 to 1 with no speed at either end. The second is zero at
        // both ends but has the slope speed there, so the foot carries on a little past its
        // farthest points without moving where it lands.
        along = part * part * (6 - 4 * part) - 1 + speed * part * (1 - part) * (1 - 2 * part);
        leg.pitch = part < 0.3f ? Math::SmoothStep(leaves, gait.heel, part / 0.3f)
                                : Math::SmoothStep(gait.heel, -12, (part - 0.3f) / 0.7f);
        const float rise = std::sin(part * Pi);
        // The squared sine leaves and reaches the ground without a jolt. The last factor is 1 in
        // the middle, so the foot is there exactly lift high, and it makes the first half of the
        // swing higher than the second.
        leg.foot.y = gait.lift * rise * rise * (1.3f - 0.6f * part);
    }
    // Sideways and backwards the feet stay flatter.
    const float forward = size > 0 ? std::max(way.y / way.Length(), 0.0f) : 0;
    // Straight ahead the factor is 0.35 + 0.65 = 1; purely sideways or backwards only 0.35 of the
    // pitch remains.
    leg.pitch *= size * (0.35f + 0.65f * forward);
    leg.foot = {way.x * along * gait.reach, leg.foot.y * size, way.y * along * gait.reach};
    return leg;
}

// The left foot comes down at the start of the cycle, the right one in its middle.
Figure Going(const Gait& gait, float t, Vector2 way) {
    // Chooses between the two sets of numbers below.
    const bool runs = gait.stance < 0.5f;
    const float size = Math::Clamp01(way.Length());
    const float forward = way.y, side = way.x;
    // The hips are lowest shortly after a foot has come down, and highest over it (or in the air).
    const float bob = std::cos((t * 2 - (runs ? 0.22f : 0.12f)) * 2 * Pi);
    // swing is 1 when the left foot is farthest ahead, and late and later peak 0.07 and 0.13 of a
    // cycle after it. As the moving terms carry size or the direction, a zero way gives a still
    // figure at all times.
    const float swing = Wave(t, 0.25f) * size, late = Wave(t, 0.18f) * size, later = Wave(t, 0.12f) * size;

    Figure figure = Standing();
    figure.leftLeg = Step(gait, t, way);
    // Half a cycle apart from the left leg; Step wraps the time itself.
    figure.rightLeg = Step(gait, t + 0.5f, way);
    figure.leftLeg.foot.x += 0.035f * size;  // feet go close to one line
    figure.rightLeg.foot.x -= 0.035f * size;
    figure.leftLeg.yaw = -5;
    figure.rightLeg.yaw = 5;
    // The weight is over the foot that stands.
    const float over = -Wave(t, runs ? 0.07f : -0.05f) * size;

    // Hips, spine and chest take 0.4 + 0.5 + 0.3 = 1.2 of the lean, and neck and head give back
    // 1.0. When running, the head therefore leans by only 0.2 * 13 = 2.6 degrees, apart from its
    // nod.
    const float lean = runs ? 13 : 4;
    // over is -1 in the middle of the left foot's stance, at 0.3 when walking and 0.18 when
    // running, which puts the hips farthest to the left then.
    figure.hips = Vector3((runs ? 0.015f : 0.03f) * over, -0.015f - (runs ? 0.055f : 0.04f) * size, 0);
    figure.hips.y -= (runs ? 0.035f : 0.016f) * bob * size;
    // A positive turn brings the left hip forward together with the left foot, and spine and chest
    // turn against it. Going sideways turns the hips by 12, which the two times -6 of spine and
    // chest undo, so the chest still looks ahead.
    figure.hipsTurn = {lean * 0.4f * forward, (runs ? 11 : 7) * swing * forward + 12 * side, 4 * over - 3 * side};
    figure.spine = {lean * 0.5f * forward, -(runs ? 9 : 5) * late * forward - 6 * side, -3 * over - 2 * side};
    figure.chest = {lean * 0.3f * forward + 1.5f * bob * size, -(runs ? 13 : 7) * late * forward - 6 * side,
                    -2 * over - 2 * side};
    // The head stays on its way, and nods a little behind the steps.
    figure.neck = {-lean * 0.5f * forward, (runs ? 5 : 2) * late * forward, 0.5f * over};
    figure.head = {-lean * 0.5f * forward - (runs ? 3 : 2) * std::cos((t * 2 - 0.3f) * 2 * Pi) * size,
                   (runs ? 6 : 3) * late * forward, 2 * side};

    const float arm = runs ? 46 : 28, elbow = runs ? 84 : 24;
    // Each arm swings against the leg of its side, hence the opposite signs of late. abs keeps the
    // swing the same when walking backwards.
    figure.left = {-arm * late * std::abs(forward) + (runs ? 2 : 4) * size, runs ? 15.0f : 9.0f, runs ? 26.0f : 14.0f,
                   14 + size * (elbow - 14) - (runs ? 22 : 12) * later, 6 - 8 * later};
    figure.right = {arm * late * std::abs(forward) + (runs ? 2 : 4) * size, runs ? 15.0f : 9.0f, runs ? 26.0f : 14.0f,
                    14 + size * (elbow - 14) + (runs ? 22 : 12) * later, 6 + 8 * later};
    return figure;
}

// For falls through the air: the arms flail, and the legs kick.
Figure Falling(float t) {
    // Starts from a plain figure, not Standing, since with free at 1 the places of the feet do not
    // matter.
    Figure figure;
    const float swing = Wave(t), other = Wave(t, 0.3f);
    figure.hipsTurn = {14 + 3 * other, 0, 4 * swing};
    figure.spine = {-8, 5 * swing, -3 * swing};
    figure.chest = {-10, 6 * swing, -4 * swing};
    figure.neck = {6, 0, 0};
    figure.head = {16, -6 * other, 4 * swing};
    figure.left = {40 + 34 * swing, 104 + 22 * other, 0, 28 - 14 * other, 10 * other};
    figure.right = {40 - 34 * swing, 104 - 22 * other, 0, 28 + 14 * other, -10 * other};
    figure.leftLeg = {{}, 24, 0, 1, 24 + 26 * swing, 48 - 26 * other, 12};
    figure.rightLeg = {{}, 24, 0, 1, 24 - 26 * swing, 48 + 26 * other, 12};
    return figure;
}

// For flying with something on the back: leans forward a little, with hanging legs that sway.
Figure Hovering(float t) {
    Figure figure;
    const float sway = Wave(t), after = Wave(t, 0.2f);
    figure.hipsTurn = {10 + 2 * sway, 0, 2 * after};
    figure.spine = {-2, 2 * after, -after};
    figure.chest = {-3, 2 * after, -after};
    figure.head = {-2, 0, 0};
    figure.left = {12 + 3 * sway, 34 + 4 * after, 0, 26, 0};
    figure.right = {12 - 3 * sway, 34 - 4 * after, 0, 26, 0};
    figure.leftLeg = {{}, 30, 0, 1, 16 + 5 * sway, 34 + 6 * after, 6};
    figure.rightLeg = {{}, 30, 0, 1, -2 - 5 * sway, 22 - 6 * after, 6};
    return figure;
}

// The legs are solved from the places of the feet: with the hips 0.21 m lower and the feet about
// 0.3 m ahead, the knees bend by about 70 degrees.
Figure Sitting(float t) {
    const float breath = Wave(t * 2), looks = Wave(t, 0.1f);
    Figure figure;
    figure.hips = {0, -0.21f + 0.002f * breath, 0};
    figure.hipsTurn = {-7, 0, 0};
    figure.spine = {5 + 0.6f * breath, 0, looks};
    figure.chest = {5 - 1.5f * breath, 2 * looks, 0};
    figure.head = {-2 + 2 * Wave(t * 2, 0.3f), 10 * looks, 2 * Wave(t, 0.4f)};
    figure.left = {34 + breath, 7, 22, 58, 4};
    figure.right = {34 + breath, 7, 22, 58, 4};
    figure.leftLeg.foot = {-0.03f, 0, 0.30f};
    figure.rightLeg.foot = {0.03f, 0, 0.33f};
    figure.leftLeg.yaw = -8;
    figure.rightLeg.yaw = 8;
    return figure;
}

// --- Movements that happen once ---

// A movement that blends from one figure to the next, each at its time.
class Script {
public:
    // Adds a copy of this figure at a time after the others, and returns it, so that the caller can change it.
    Figure& At(float time, const Figure& figure) { return keys.emplace_back(time, figure).second; }

    // Returns the figure at a time. Head and hands follow `lag` behind the body that throws them.
    Figure Play(float time, float lag = 0.035f) const {
        // The lag is a share of the movement, not seconds. A head angle set for 0.16 is reached at
        // 0.195 with the default lag, and at time 1 the head is still at 0.965. Before the lag has
        // passed, the first key holds.
        Figure figure = Between(time);
        const Figure late = Between(time - lag);
        figure.head = late.head;
        figure.neck = late.neck;
        figure.left.wrist = late.left.wrist;
        figure.right.wrist = late.right.wrist;
        return figure;
    }

private:
    // Needs at least one key, with times that rise. Before the first key and after the last one
    // the nearest figure holds. In between, one key is at or before time and the next is after it,
    // so the division is never by zero. The blend slows down at each key.
    Figure Between(float time) const {
        size_t next = 0;
        while (next < keys.size() && keys[next].first <= time) ++next;
        if (next == 0) return keys.front().second;
        if (next == keys.size()) return keys.back().second;
        const auto& [start, from] = keys[next - 1];
        const auto& [end, to] = keys[next];
        return Mix(from, to, Math::SmoothStep(0, 1, (time - start) / (end - start)));
    }

    // In a deque, emplace_back leaves references to the elements valid, so a figure that At
    // returned can still be changed after more have been added.
    std::deque<std::pair<float, Figure>> keys;
};

// The start and end of the three blows, which lets them follow each other without a jump. The
// sideways turns of hips, spine, chest and head add up to 18 - 6 - 4 - 8 = 0, so the eyes look
// straight ahead.
Figure Guard() {
    Figure figure = Standing();
    figure.hips = {0, -0.06f, 0.01f};
    figure.hipsTurn = {4, 18, 0};
    figure.spine = {5, -6, 0};
    figure.chest = {4, -4, 0};
    figure.head = {-8, -8, 0};
    figure.left = {52, 12, 30, 92, 8};
    figure.right = {34, 16, 34, 108, 8};
    figure.leftLeg.foot = {-0.05f, 0, 0.14f};
    figure.rightLeg.foot = {0.06f, 0, -0.13f};
    figure.leftLeg.yaw = -4;
    figure.rightLeg.yaw = 30;
    return figure;
}

Script Punch() {
    Script script;
    script.At(0, Guard());

    Figure& windUp = script.At(0.24f, Guard());
    windUp.hips = {0.01f, -0.09f, -0.06f};
    windUp.hipsTurn = {2, 34, 0};
    windUp.spine = {2, 14, 0};
    windUp.chest = {0, 18, 4};
    windUp.head = {-4, -50, 0};
    windUp.right = {-42, 26, 10, 112, 16};
    windUp.left = {62, 10, 26, 74, 8};

    // BlowLands has to lie after the wind-up keys, the latest at 0.26, and before the
    // follow-through, the earliest at 0.54, because the times in a script must rise.
    Figure& blow = script.At(BlowLands, Guard());
    blow.hips = {-0.01f, -0.08f, 0.10f};
    blow.hipsTurn = {8, -16, 0};
    blow.spine = {8, -20, 0};
    blow.chest = {6, -22, -4};
    // Hips, spine and chest have turned by -16 - 20 - 22 = -58 degrees; 46 back keeps the face
    // within 12 degrees of straight ahead.
    blow.head = {-14, 46, 0};
    blow.right = {110, 50, 0, 6, -4};
    blow.left = {6, 18, 30, 112, 10};
    blow.rightLeg.pitch = 24;

    Figure& carriesOn = script.At(0.54f, Guard());
    carriesOn.hips = {-0.02f, -0.09f, 0.12f};
    carriesOn.hipsTurn = {10, -22, 0};
    carriesOn.spine = {9, -24, 0};
    carriesOn.chest = {7, -26, -5};
    carriesOn.head = {-14, 50, 2};
    carriesOn.right = {106, 30, 10, 22, -20};
    carriesOn.left = {-4, 20, 30, 106, 10};
    carriesOn.rightLeg.pitch = 28;

    script.At(1, Guard());
    return script;
}

Script Kick() {
    Script script;
    script.At(0, Guard());

    Figure& knee = script.At(0.24f, Guard());
    knee.hips = {-0.07f, -0.05f, 0.03f};
    knee.hipsTurn = {-4, 6, 4};
    knee.spine = {8, 4, -4};
    knee.right = {-16, 26, 20, 70, 8};
    knee.left = {60, 22, 20, 70, 8};
    // With free at 1 the angles shape the leg, but the place of the foot still counts while free
    // goes from 0 to 1, so it is given a place near where the angles lead.
    knee.rightLeg = {{0.02f, 0.24f, 0.08f}, 30, 10, 1, 72, 112, 6};

    Figure& blow = script.At(BlowLands, Guard());
    blow.hips = {-0.08f, -0.03f, 0.05f};
    blow.hipsTurn = {-24, -14, 6};
    blow.spine = {4, 8, -6};
    blow.chest = {12, 6, -4};
    blow.head = {8, 4, 0};
    blow.right = {-48, 34, 10, 34, -6};
    blow.left = {66, 30, 20, 52, 8};
    // The knee opens from 112 to 6 degrees. The thigh is measured from the hips, which lean back
    // by 24, so it stands about 82 + 24 = 106 degrees from straight down.
    blow.rightLeg = {{0.02f, 0.5f, 0.5f}, -14, 0, 1, 82, 6, 2};

    Figure& back = script.At(0.56f, Guard());
    back.hips = {-0.07f, -0.05f, 0.06f};
    back.hipsTurn = {-10, -8, 4};
    back.spine = {8, 4, -4};
    back.right = {-20, 28, 20, 56, 6};
    back.rightLeg = {{0.02f, 0.24f, 0.2f}, 20, 0, 1, 70, 84, 4};

    Figure& down = script.At(0.78f, Guard());
    down.hips = {0, -0.08f, 0.03f};
    // This copy of Guard has free at 0 again, so the foot is put on the ground here before it goes
    // back to its place in the guard.
    down.rightLeg.foot = {0.06f, 0, -0.02f};

    script.At(1, Guard());
    return script;
}

Script Slam() {
    Script script;
    script.At(0, Guard());

    Figure& fistsUp = script.At(0.26f, Guard());
    fistsUp.hips = {0, -0.015f, -0.03f};
    fistsUp.hipsTurn = {-10, 4, 0};
    fistsUp.spine = {-12, 0, 0};
    fistsUp.chest = {-14, 0, 0};
    fistsUp.head = {10, 0, 0};
    // The same numbers fit both arms because PlaceArm mirrors them. Past 180 the fists are over
    // and behind the head.
    fistsUp.left = fistsUp.right = {186, 8, 0, 42, -16};
    fistsUp.leftLeg.pitch = fistsUp.rightLeg.pitch = 14;

    Figure& blow = script.At(BlowLands, Guard());
    blow.hips = {0, -0.21f, -0.04f};
    blow.hipsTurn = {30, 2, 0};
    blow.spine = {20, 0, 0};
    blow.chest = {16, 0, 0};
    blow.head = {-34, 0, 0};
    blow.left = blow.right = {114, -3, 10, 8, 14};

    Figure& carriesOn = script.At(0.56f, Guard());
    carriesOn.hips = {0, -0.24f, -0.05f};
    carriesOn.hipsTurn = {32, 2, 0};
    carriesOn.spine = {24, 0, 0};
    carriesOn.chest = {18, 0, 0};
    carriesOn.head = {-26, 0, 0};
    carriesOn.left = carriesOn.right = {98, 0, 10, 14, 20};

    script.At(1, Guard());
    return script;
}

// Struck from the left: thrown to the right and back.
Script Hit() {
    Script script;
    script.At(0, Standing());

    Figure& thrown = script.At(0.16f, Standing());
    thrown.hips = {0.07f, -0.06f, -0.05f};
    thrown.hipsTurn = {-6, 14, -7};
    thrown.spine = {-8, 14, -9};
    thrown.chest = {-6, 14, -10};
    thrown.head = {8, 22, -18};
    thrown.left = {46, 34, 10, 64, 20};
    thrown.right = {-24, 46, 0, 36, -14};

    Figure& bent = script.At(0.42f, Standing());
    bent.hips = {0.05f, -0.085f, -0.04f};
    bent.hipsTurn = {8, 6, 3};
    bent.spine = {12, 4, 3};
    bent.chest = {8, 4, 4};
    bent.head = {12, -10, 7};
    bent.left = {34, 20, 30, 76, 6};
    bent.right = {18, 24, 20, 48, 10};

    script.At(1, Standing());
    return script;
}

// The hips rise by only 0.04 m, so the poses hold next to none of the jump's height. The last
// figure has free legs and spread arms, not Standing.
Script Jump() {
    Script script;
    script.At(0, Standing());

    Figure& crouch = script.At(0.14f, Standing());
    crouch.hips = {0, -0.17f, -0.04f};
    crouch.hipsTurn = {20, 0, 0};
    crouch.spine = {10, 0, 0};
    crouch.head = {-18, 0, 0};
    crouch.left = crouch.right = {-48, 16, 0, 20, 8};

    Figure& leaps = script.At(0.32f, Standing());
    leaps.hips = {0, 0.04f, 0};
    leaps.hipsTurn = {4, 0, 0};
    leaps.chest = {-8, 0, 0};
    leaps.head = {-8, 0, 0};
    leaps.left = leaps.right = {146, 18, 0, 24, -8};
    leaps.leftLeg = {{0, 0.08f, 0}, 44, 0, 1, 2, 10, 3};
    leaps.rightLeg = {{0, 0.08f, 0}, 44, 0, 1, -8, 8, 3};

    Figure& drawnUp = script.At(0.62f, Standing());
    drawnUp.hips = {0, 0.02f, 0};
    drawnUp.hipsTurn = {10, 0, 0};
    drawnUp.spine = {6, 0, 0};
    drawnUp.left = {84, 56, 0, 34, 6};
    drawnUp.right = {70, 62, 0, 34, 6};
    drawnUp.leftLeg = {{0, 0.1f, 0}, 26, 0, 1, 58, 76, 6};
    drawnUp.rightLeg = {{0, 0.1f, 0}, 30, 0, 1, 22, 62, 6};

    Figure& landing = script.At(1, Standing());
    landing.hips = {0, 0, 0};
    landing.hipsTurn = {6, 0, 0};
    landing.head = {12, 0, 0};
    landing.left = landing.right = {34, 64, 0, 30, 10};
    landing.leftLeg = {{0, 0.05f, 0}, 16, 0, 1, 22, 26, 5};
    landing.rightLeg = {{0, 0.05f, 0}, 20, 0, 1, 8, 24, 5};
    return script;
}

// Puts the hips 0.80 - 0.63 = 0.17 m above the ground. Both the fall and getting up use this
// figure, so one can follow the other.
Figure OnBack() {
    Figure figure;
    figure.hips = {0, -0.63f, -0.12f};
    figure.hipsTurn = {-90, 0, 0};
    figure.chest = {2, 0, 0};
    figure.neck = {4, 0, 0};
    figure.head = {2, 14, 6};
    figure.left = {-2, 62, 0, 18, 0};
    figure.right = {-4, 48, 0, 30, 0};
    figure.leftLeg = {{}, 22, 0, 1, 6, 12, 14};
    figure.rightLeg = {{}, 26, 0, 1, 12, 26, 10};
    return figure;
}

Figure OnBelly() {
    Figure figure;
    figure.hips = {0, -0.64f, 0.12f};
    figure.hipsTurn = {90, 0, 0};
    figure.chest = {-4, 0, 0};
    figure.neck = {-6, 0, 0};
    figure.head = {-10, 38, 0};
    // Lying face down, an elbow without twist would bend into the ground. A twist of -80 turns the
    // bend towards the head and 80 towards the hips, so the forearms lie flat.
    figure.left = {-6, 116, -80, 52, 0};
    figure.right = {-6, 44, 80, 16, 0};
    figure.leftLeg = {{}, 56, 0, 1, -2, 4, 10};
    figure.rightLeg = {{}, 52, 0, 1, 4, 22, 14};
    return figure;
}

Script DieOnBack() {
    Script script;
    script.At(0, Standing());

    Figure& struck = script.At(0.18f, Standing());
    struck.hips = {0, -0.06f, 0.04f};
    struck.hipsTurn = {-6, 6, 0};
    struck.spine = {12, 0, 0};
    struck.chest = {16, 0, 0};
    struck.head = {24, 0, 0};
    struck.left = {40, 18, 40, 96, 20};
    struck.right = {48, 16, 40, 104, 20};

    Figure& sinks = script.At(0.40f, Standing());
    sinks.hips = {0, -0.26f, -0.12f};
    sinks.hipsTurn = {-24, 2, 4};
    sinks.spine = {-2, 0, 0};
    sinks.chest = {-8, 0, 0};
    sinks.head = {-16, 0, 4};
    sinks.left = {54, 48, 0, 40, -14};
    sinks.right = {70, 40, 0, 34, -14};

    Figure& falls = script.At(0.60f, OnBack());
    falls.chest = {10, 0, 0};
    falls.head = {26, 6, 0};
    falls.left = {56, 60, 0, 20, 10};
    falls.right = {64, 50, 0, 20, 10};
    falls.leftLeg.thigh = 42;
    falls.leftLeg.knee = 46;
    falls.rightLeg.thigh = 34;
    falls.rightLeg.knee = 52;

    Figure& bounces = script.At(0.72f, OnBack());
    bounces.hips.y += 0.03f;
    bounces.left = {14, 62, 0, 16, -10};
    bounces.right = {18, 48, 0, 22, -10};
    bounces.leftLeg.thigh = 14;

    // Two equal keys hold the figure still. This also gives the head and hands, which lag behind,
    // time to arrive before the movement ends.
    script.At(0.84f, OnBack());

    script.At(1, OnBack());
    return script;
}

Script DieOnBelly() {
    Script script;
    script.At(0, Standing());

    Figure& struck = script.At(0.16f, Standing());
    struck.hips = {0, -0.05f, 0.06f};
    struck.hipsTurn = {6, -6, 0};
    struck.spine = {-14, 0, 0};
    struck.chest = {-18, 0, 0};
    struck.head = {-22, 0, 0};
    struck.left = {-34, 42, 0, 30, -20};
    struck.right = {-28, 48, 0, 30, -20};

    Figure& onKnees = script.At(0.40f, Standing());
    // The knees come to about 0.02 m above the ground, but have a radius of 0.07, so DepthOf lifts
    // the body by about 0.05 m.
    onKnees.hips = {0, -0.40f, 0.06f};
    onKnees.hipsTurn = {8, 0, 0};
    onKnees.spine = {14, 0, 3};
    onKnees.chest = {12, 0, 3};
    onKnees.head = {26, 0, 0};
    onKnees.left = {8, 12, 0, 20, 10};
    onKnees.right = {4, 14, 0, 20, 10};
    onKnees.leftLeg = {{}, 50, 0, 1, 10, 98, 8};
    onKnees.rightLeg = {{}, 50, 0, 1, 4, 94, 8};

    Figure& falls = script.At(0.66f, OnBelly());
    falls.left = {4, 96, -80, 66, 0};
    falls.right = {4, 60, 60, 30, 0};
    falls.leftLeg.knee = 42;
    falls.rightLeg.knee = 50;

    Figure& bounces = script.At(0.76f, OnBelly());
    bounces.hips.y += 0.02f;
    bounces.leftLeg.knee = 12;

    script.At(0.86f, OnBelly());
    script.At(1, OnBelly());
    return script;
}

// The halfway figure of both ways of getting up, which go on alike from here apart from the turn
// of the head.
Figure Crouching() {
    Figure figure = Standing();
    figure.hips = {0, -0.38f, -0.05f};
    figure.hipsTurn = {34, 0, 0};
    figure.spine = {16, 0, 0};
    figure.chest = {10, 0, 0};
    figure.head = {-34, 0, 0};
    figure.left = {26, 20, 10, 20, 10};
    figure.right = {40, 16, 10, 24, 10};
    figure.leftLeg.foot = {-0.05f, 0, 0.06f};
    figure.rightLeg.foot = {0.05f, 0, -0.08f};
    figure.rightLeg.pitch = 20;
    return figure;
}

Script GetUpFromBack() {
    Script script;
    script.At(0, OnBack());

    Figure& comesRound = script.At(0.16f, OnBack());
    comesRound.head = {20, -12, 0};
    comesRound.chest = {14, 0, 0};
    comesRound.left = {-16, 40, 0, 40, 0};
    comesRound.right = {-16, 40, 0, 40, 0};
    comesRound.leftLeg = {{}, 10, 0, 1, 52, 92, 6};
    comesRound.rightLeg = {{}, 10, 0, 1, 46, 84, 6};

    Figure& sitsUp = script.At(0.42f, OnBack());
    sitsUp.hips = {0, -0.63f, -0.16f};
    sitsUp.hipsTurn = {-34, 0, 0};
    sitsUp.spine = {20, 0, 0};
    sitsUp.chest = {14, 0, 0};
    sitsUp.head = {10, 0, 0};
    sitsUp.left = {-52, 22, 0, 12, -20};
    sitsUp.right = {-48, 24, 0, 12, -20};
    // free is 0, so the feet are planted, but the 60 and 90 still shape the legs while free falls
    // from 1 after the key before.
    sitsUp.leftLeg = {{-0.04f, 0, 0.14f}, 0, -10, 0, 60, 90, 6};
    sitsUp.rightLeg = {{0.04f, 0, 0.10f}, 0, 10, 0, 60, 90, 6};

    script.At(0.66f, Crouching());

    Figure& tooFar = script.At(0.90f, Standing());
    tooFar.hipsTurn = {-3, 0, 0};
    tooFar.chest = {-6, 0, 0};
    tooFar.head = {-4, 6, 0};
    tooFar.left = {-8, 14, 12, 22, 0};
    tooFar.right = {-8, 14, 12, 22, 0};

    script.At(1, Standing());
    return script;
}

Script GetUpFromBelly() {
    Script script;
    script.At(0, OnBelly());

    Figure& handsDown = script.At(0.16f, OnBelly());
    handsDown.head = {-20, -10, 0};
    handsDown.left = handsDown.right = {-8, 58, -84, 112, 0};

    Figure& onAllFours = script.At(0.40f, OnBelly());
    onAllFours.hips = {0, -0.42f, -0.10f};
    onAllFours.hipsTurn = {74, 0, 0};
    onAllFours.spine = {-4, 0, 0};
    onAllFours.chest = {-2, 0, 0};
    onAllFours.head = {-40, 0, 0};
    // The trunk leans by 74 - 4 - 2 = 68 degrees, so arms raised by 74 point almost straight down
    // to the ground.
    onAllFours.left = {74, 10, 0, 14, -50};
    onAllFours.right = {74, 10, 0, 14, -50};
    onAllFours.leftLeg = {{}, -50, 0, 1, 76, 92, 4};
    onAllFours.rightLeg = {{}, -50, 0, 1, 84, 96, 4};

    script.At(0.66f, Crouching());

    Figure& tooFar = script.At(0.90f, Standing());
    tooFar.hipsTurn = {-3, 0, 0};
    tooFar.chest = {-6, 0, 0};
    tooFar.head = {-4, -6, 0};
    tooFar.left = {-8, 14, 12, 22, 0};
    tooFar.right = {-8, 14, 12, 22, 0};

    script.At(1, Standing());
    return script;
}

Figure FigureAt(HumanMove move, float t) {
    // The scripts are built together on the first call and only read afterwards.
    static const Script punch = Punch(), kick = Kick(), slam = Slam(), hit = Hit(), jump = Jump();
    static const Script dieOnBack = DieOnBack(), dieOnBelly = DieOnBelly();
    static const Script getUpFromBack = GetUpFromBack(), getUpFromBelly = GetUpFromBelly();
    switch (move) {
        case HumanMove::Idle: return Idle(t);
        case HumanMove::Walk: return Going(walking, t, {0, 1});
        case HumanMove::Run: return Going(running, t, {0, 1});
        case HumanMove::Jump: return jump.Play(t);
        case HumanMove::Fall: return Falling(t);
        case HumanMove::Hover: return Hovering(t);
        case HumanMove::Sit: return Sitting(t);
        case HumanMove::PunchRight: return punch.Play(t);
        case HumanMove::PunchLeft: return Mirrored(punch.Play(t));
        case HumanMove::Kick: return kick.Play(t);
        case HumanMove::Slam: return slam.Play(t);
        case HumanMove::HitFromLeft: return hit.Play(t, 0.06f);
        case HumanMove::HitFromRight: return Mirrored(hit.Play(t, 0.06f));
        case HumanMove::DieOnBack: return dieOnBack.Play(t);
        case HumanMove::DieOnBelly: return dieOnBelly.Play(t);
        case HumanMove::GetUpFromBack: return getUpFromBack.Play(t);
        case HumanMove::GetUpFromBelly: return getUpFromBelly.Play(t);
    }
    // Reached only by a value that is none of the cases; it gives the plain figure.
    return {};
}

// Seconds for one round, and whether the movement repeats. The number of a HumanMove is the index,
// so the order must match the enum, and the number of entries sets how many tables Stepped can
// make.
constexpr struct {
    float length;
    bool loops;
} timings[] = {
    {7, true},     {0.72f, true}, {0.5f, true},  {0.7f, false},  {0.8f, true},  {2.4f, true},
    {6, true},     {0.6f, false}, {0.6f, false}, {0.75f, false}, {0.9f, false}, {0.5f, false},
    {0.5f, false}, {1.3f, false}, {1.4f, false}, {1.5f, false},  {1.5f, false},
};

// The poses of a movement in small steps, worked out once: in a crowd many make the same movement.
class Steps {
public:
    explicit Steps(HumanMove move) {
        // At least 100 steps for each second: 0.72 s gives 100 steps and 2.4 s gives 300. There is
        // one pose more than steps, so that both ends are included.
        const int count = 100 * int(std::ceil(timings[int(move)].length));
        for (int i = 0; i <= count; ++i) poses.push_back(Build(FigureAt(move, float(i) / float(count))));
    }

    HumanPose At(float time) const {
        const float place = Math::Clamp01(time) * float(poses.size() - 1);
        // At time 1 place is the last index. Stepping back by one keeps step + 1 inside the table,
        // and the blend then takes all of the last pose.
        const size_t step = std::min(size_t(place), poses.size() - 2);
        return HumanPose::Blend(poses[step], poses[step + 1], place - float(step));
    }

private:
    std::vector<HumanPose> poses;
};

template <int move> HumanPose Stepped(float time) {
    // Each movement has its own table, built when it is first asked for. That first call takes
    // longer, and movements never used cost nothing.
    static const Steps steps{HumanMove(move)};
    return steps.At(time);
}

template <int... moves> HumanPose Stepped(HumanMove move, float time, std::integer_sequence<int, moves...>) {
    // Turns a move known only at run time into the matching template through an array of
    // functions. The index is not checked, so move must be one that timings has.
    static constexpr HumanPose (*all[])(float) = {&Stepped<moves>...};
    return all[int(move)](time);
}

}  // namespace

// time is a share of the movement, not seconds. Repeating movements wrap round; the others stay at
// their first or last pose outside 0 to 1.
HumanPose At(HumanMove move, float time) {
    if (timings[int(move)].loops) time = Math::Repeat(time, 1);
    return Stepped(move, time, std::make_integer_sequence<int, int(std::size(timings))>());
}
// time may go on beyond 1, because Step wraps it and the waves repeat. Built anew on each call,
// this costs more than At.
HumanPose Walk(float time, Vector2 way) { return Build(Going(walking, time, Vector2::ClampLength(way, 1))); }
HumanPose Run(float time, Vector2 way) { return Build(Going(running, time, Vector2::ClampLength(way, 1))); }

std::shared_ptr<AnimationClip> MakeClip(HumanMove move, std::string name) {
    const auto& timing = timings[int(move)];
    auto clip = std::make_shared<AnimationClip>(std::move(name), timing.length, timing.loops);
    // The function keeps its own copy of move, as it is called after MakeClip has returned.
    clip->Body([move](float time) { return At(move, time); });
    // Metres per cycle divided by seconds per cycle: 0.9 m in a cycle of 0.72 s is 1.25 m/s.
    // Changing a gait or its length changes this with it, so the feet do not slide.
    if (move == HumanMove::Walk) clip->rootVelocity = {0, 0, RoundOf(walking) / timing.length};
    if (move == HumanMove::Run) clip->rootVelocity = {0, 0, RoundOf(running) / timing.length};
    return clip;
}

}  // namespace engine::HumanoidPoses
