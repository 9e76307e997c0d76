#include "weapons/CharacterKinematics.h"

#include "engine/math/MathHelpers.h"
#include "weapons/AHashes.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

float CharacterKinematics::TriangleAngle(float a, float b, float c) {
    return std::acos(Math::Clamp((b * b + c * c - a * a) / (b * c) * 0.5f, -1, 1));
}

void CharacterKinematics::Update() {
    if (!characterAnimator) return;
    alphaLeft = characterAnimator->GetFloat(AHashes::AlphaIKHandLeft);
    alphaRight = characterAnimator->GetFloat(AHashes::AlphaIKHandRight);
}

void CharacterKinematics::LateUpdate() {
    if (!characterAnimator) return Log::ReferenceError(*this);
    Compute(alphaLeft, alphaRight);
}

void CharacterKinematics::Compute(float left, float right) {
    if (armLeftTarget)
        ComputeOnce(armLeftHierarchy, *armLeftTarget, armLeftWeightPosition * left, armLeftWeightRotation * left);
    if (armRightTarget)
        ComputeOnce(armRightHierarchy, *armRightTarget, armRightWeightPosition * right, armRightWeightRotation * right);
}

void CharacterKinematics::ComputeOnce(const Arm& arm, const Transform& target, float positionWeight,
                                      float rotationWeight) const {
    const auto& [upper, fore, hand] = arm;
    // The animation alone moves this hand.
    if (!upper || !fore || !hand || (positionWeight <= 0 && rotationWeight <= 0)) return;
    const Vector3 a = upper->Position(), b = fore->Position(), c = hand->Position();
    const bool hinted = hint && weightHint > 0;
    if (Vector3::Distance(a, b) < 1e-5f || Vector3::Distance(b, c) < 1e-5f) return;  // the arm has no length

    Vector3 goal = target.Position();
    if (maintainTargetPositionOffset) goal += c - target.Position();
    goal = Vector3::Lerp(c, goal, positionWeight);
    Quaternion turn = target.Rotation();
    if (maintainTargetRotationOffset) turn = turn * (target.Rotation().Inverse() * hand->Rotation());
    turn = Quaternion::Lerp(hand->Rotation(), turn, rotationWeight);

    // Bends the elbow until the hand is as far from the shoulder as the goal.
    const Vector3 ab = b - a, bc = c - b, at = goal - a;
    const float bend = TriangleAngle((c - a).Length(), ab.Length(), bc.Length()) -
                       TriangleAngle(at.Length(), ab.Length(), bc.Length());
    Vector3 axis = Vector3::Cross(ab, bc);
    if (axis.SqrLength() < 1e-8f && hinted) axis = Vector3::Cross(hint->Position() - a, bc);
    if (axis.SqrLength() < 1e-8f) axis = Vector3::Cross(at, bc);
    if (axis.SqrLength() < 1e-8f) axis = Vector3::Up;
    axis = axis.Normalized();
    const Vector3 half = axis * std::sin(bend / 2);
    fore->SetRotation(Quaternion(half.x, half.y, half.z, std::cos(bend / 2)) * fore->Rotation());
    // Turns the whole arm at the shoulder, so that the hand reaches the goal.
    upper->SetRotation(Quaternion::FromToRotation(hand->Position() - a, at) * upper->Rotation());

    const Vector3 way = hand->Position() - a;
    if (hinted && way.SqrLength() > 0) {
        const Vector3 n = way.Normalized();
        const auto aside = [&](Vector3 v) { return v - n * Vector3::Dot(v, n); };
        const Vector3 elbow = aside(fore->Position() - a), wanted = aside(hint->Position() - a);
        const float reach = ab.Length() + bc.Length();
        if (elbow.SqrLength() > 0.001f * reach * reach && wanted.SqrLength() > 0) {
            Quaternion roll = Quaternion::FromToRotation(elbow, wanted);
            const float part = weightHint * Math::Clamp01(positionWeight);  // the elbow follows as strongly as the hand
            roll = Quaternion(roll.x * part, roll.y * part, roll.z * part, roll.w).Normalized();
            upper->SetRotation(roll * upper->Rotation());
        }
    }
    hand->SetRotation(turn);
}

void CharacterKinematics::SetHands(Transform& root) {
    for (Arm* arm : {&armLeftHierarchy, &armRightHierarchy})
        for (auto& part : *arm) {
            if (!part) continue;
            part = root.FindChildByName(part->Name());
        }
}

}  // namespace game::Ombrevo::Kestrune
