#include "online/vehicles/CarVehicle_TurretPlayer.h"

namespace game {

static void Grip(LimbTarget& hand, const Ref<Transform>& handle) {
    if (!handle) return;
    hand.position = handle->Position();
    hand.rotation = handle->Rotation();
    hand.positionWeight = hand.rotationWeight = 1;
}

void CarVehicle_TurretPlayer::OnEnable() {
    if (animator) animator->OnPosed.Add(*this, &CarVehicle_TurretPlayer::Aim);
}

void CarVehicle_TurretPlayer::OnDisable() {
    if (animator) animator->OnPosed.RemoveAll(*this);
}

void CarVehicle_TurretPlayer::Aim() {
    Grip(animator->rightHand, rightHandTarget);
    Grip(animator->leftHand, leftHandTarget);
    if (!lookTarget) return;
    animator->look.position = lookTarget->Position();
    animator->look.weight = 1;
}

}  // namespace game
