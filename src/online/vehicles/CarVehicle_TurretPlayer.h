#pragma once

#include "engine/anim/Animator.h"

namespace game {

// Makes the figure of a gunner hold the handles of his gun, and look at what it points at.
class CarVehicle_TurretPlayer : public Component {
public:
    Ref<Transform> rightHandTarget, leftHandTarget, lookTarget;  // each may be null
    Ref<Animator> animator;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Aim();
};

}  // namespace game
