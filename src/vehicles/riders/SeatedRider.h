#pragma once

#include "engine/anim/Animator.h"

namespace game {

// Whoever sits in a vehicle. His hands and feet stay on what they hold, however that moves.
class SeatedRider : public Component {
public:
    Ref<Transform> leftHand, rightHand, leftFoot, rightFoot;  // where they are; none: as he sits

    Ref<Transform> eyes;              // of a camera that sees what he sees; goes with his head
    Vector3 eyesAt{0, 0.08f, 0.08f};  // metres from his neck: low enough to see his hands
    bool stands = false;
    bool headless = false;  // for a camera where his head is; until he gets out

    // He sits, and pushes the wheels while "Move" is set; or stands.
    static AnimatorControllerRef Poses();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Hold();
    void LeanForward(Animator& animator) const;  // as far as his arms are too short
};

}  // namespace game
