#pragma once

#include <array>

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

// Pulls the hands of the first-person arms onto the weapon after the animator has posed them. Animation clips set how
// strongly each hand follows.
class CharacterKinematics : public Component {
public:
    using Arm = std::array<Ref<Transform>, 3>;  // upper arm, forearm, hand

    Ref<Animator> characterAnimator;
    Ref<Transform> armLeftTarget, armRightTarget;
    float armLeftWeightPosition = 1, armLeftWeightRotation = 1;
    float armRightWeightPosition = 1, armRightWeightRotation = 1;
    Arm armLeftHierarchy, armRightHierarchy;
    Ref<Transform> hint;  // the elbows point to it
    float weightHint = 0;
    bool maintainTargetPositionOffset = false, maintainTargetRotationOffset = false;

    void Compute(float left, float right);
    void ComputeOnce(const Arm& arm, const Transform& target, float positionWeight, float rotationWeight) const;
    static float TriangleAngle(float a, float b, float c);  // angle opposite to side a
    // Changes to another arm model. Its parts are found by the names of the current ones.
    void SetHands(Transform& root);

    void Update() override;
    void LateUpdate() override;

private:
    float alphaLeft = 0, alphaRight = 0;
};

}  // namespace game::Ombrevo::Kestrune
