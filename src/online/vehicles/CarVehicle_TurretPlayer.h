#pragma once

#include "engine/anim/Animator.h"

namespace game {

// The gunner's grip on the handles of his gun, and his eyes on what it points at, however it turns.
class CarVehicle_TurretPlayer : public Component {
public:
    Ref<Transform> rightHandTarget, leftHandTarget, lookTarget;  // each may be missing
    Ref<Animator> animator;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Aim();
};

}  // namespace game
