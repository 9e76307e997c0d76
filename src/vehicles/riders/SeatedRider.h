#pragma once

#include "engine/anim/Animator.h"

namespace game {

// The figure of a player who sits in a vehicle. Hands and feet stay on what they hold, however that moves.
class SeatedRider : public Component {
public:
    // Places that hands and feet hold; null: they stay as in the pose.
    Ref<Transform> leftHand, rightHand, leftFoot, rightFoot;

    Ref<Transform> eyes;              // a camera that shows what the rider sees; it moves with the head
    Vector3 eyesAt{0, 0.08f, 0.08f};  // metres from the neck: low enough to see the hands
    bool stands = false;
    bool headless = false;  // hides the head, for a camera in its place

    // The figure sits, and pushes its wheels while "Move" is set; or it stands.
    static AnimatorControllerRef Poses();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Hold();
    void LeanForward(Animator& animator) const;  // until the hands reach what they hold
};

}  // namespace game
