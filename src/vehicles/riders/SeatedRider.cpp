#include "vehicles/riders/SeatedRider.h"

#include <cmath>

#include "engine/anim/HumanoidPoses.h"

namespace game {

// Makes the pose of somebody who sits with the arms this many degrees forward.
static HumanPose Seated(float arms, float elbows) {
    HumanPose pose = HumanoidPoses::At(HumanMove::Sit, 0);
    pose[HumanBone::LeftUpperArm] = Quaternion::Euler({-arms, 8, 0});
    pose[HumanBone::RightUpperArm] = Quaternion::Euler({-arms, -8, 0});
    pose[HumanBone::LeftLowerArm] = pose[HumanBone::RightLowerArm] = Quaternion::Euler({-elbows, 0, 0});
    return pose;
}

AnimatorControllerRef SeatedRider::Poses() {
    static const AnimatorControllerRef poses = [] {
        const auto sits = std::make_shared<AnimationClip>("Sit", 1.0f, true);
        sits->Body([](float) { return Seated(52, 26); });
        const auto pushes = std::make_shared<AnimationClip>("Push", 0.8f, true);
        pushes->Body([](float t) {
            const float swing = std::sin(t * 2 * Pi);
            return Seated(8 + 34 * swing, 34 - 22 * swing);
        });
        const auto stands = std::make_shared<AnimationClip>("Stand", 2.0f, true);
        stands->Body([](float t) {  // with bent knees, arms out
            HumanPose pose = HumanoidPoses::At(HumanMove::Idle, 0);
            const float sway = 5 * std::sin(t * 2 * Pi);
            pose[HumanBone::LeftUpperArm] = Quaternion::Euler({0, 0, -58 + sway});
            pose[HumanBone::RightUpperArm] = Quaternion::Euler({0, 0, 58 + sway});
            return pose;
        });
        auto made = std::make_shared<AnimatorController>();
        made->Bool("Move").Bool("Stand");
        auto& layer = made->Layer("Base Layer");
        auto& sit = layer.State("Sit", sits);
        sit.To("Push").When("Move");
        sit.To("Stand").When("Stand").Fade(0);
        layer.State("Stand", stands);
        layer.State("Push", pushes).To("Sit").Unless("Move");
        return made;
    }();
    return poses;
}

void SeatedRider::OnEnable() {
    auto* animator = GetComponent<Animator>();
    if (!animator) return;
    animator->OnPosed.Add(*this, &SeatedRider::Hold);
    animator->SetBool("Stand", stands);
}

void SeatedRider::OnDisable() {
    if (auto* animator = GetComponent<Animator>()) animator->OnPosed.RemoveAll(*this);
}

void SeatedRider::LeanForward(Animator& animator) const {
    Transform* back = animator.GetBone(HumanBone::Spine);
    const Transform *shoulder = animator.GetBone(HumanBone::RightUpperArm),
                    *elbow = animator.GetBone(HumanBone::RightLowerArm), *hand = animator.GetBone(HumanBone::RightHand);
    if (!rightHand || !back || !shoulder || !elbow || !hand) return;
    const float reach = Vector3::Distance(shoulder->Position(), elbow->Position()) +
                        Vector3::Distance(elbow->Position(), hand->Position());
    // Works out where each lean would take the shoulder, as turning the bones themselves would take longer.
    const Vector3 waist = back->Position(), arm = back->InverseTransformDirection(shoulder->Position() - waist);
    const Quaternion upright = back->LocalRotation(), seat = back->Rotation() * upright.Inverse();
    Quaternion leaning = upright;
    float lean = 0;
    while (lean < 65 && Vector3::Distance(waist + seat * leaning * arm, rightHand->Position()) >= reach * 0.97f)
        leaning = upright * Quaternion::Euler({lean += 5, 0, 0});
    back->SetLocalRotation(leaning);
    if (Transform* neck = animator.GetBone(HumanBone::Neck))
        neck->SetLocalRotation(Quaternion::Euler({-0.8f * lean, 0, 0}));  // the rider keeps looking ahead
}

void SeatedRider::Hold() {
    auto& animator = *GetComponent<Animator>();
    LeanForward(animator);
    Transform* head = animator.GetBone(HumanBone::Head);
    if (head) head->SetLocalScale(Vector3::One * (headless ? 0.001f : 1.0f));
    if (eyes && head) eyes->SetPosition(head->Position() + transform.TransformDirection(eyesAt));
    const auto hold = [](LimbTarget& limb, const Ref<Transform>& place) {
        limb.positionWeight = place ? 1 : 0;
        if (place) limb.position = place->Position();
    };
    hold(animator.leftHand, leftHand);
    hold(animator.rightHand, rightHand);
    hold(animator.leftFoot, leftFoot);
    hold(animator.rightFoot, rightFoot);
}

}  // namespace game
