#include "weapons/SniperScopeController.h"

namespace game {

void SniperScopeController::Wake() {
    if (weaponTransform) defaultPosition = weaponTransform->LocalPosition();
}

void SniperScopeController::SwitchActive(bool active, float heldSeconds) {
    if (!weaponTransform) return;
    const Vector3 scoped = scopePivot ? scopePivot->LocalPosition() : defaultPosition;
    weaponTransform->SetLocalPosition(active ? Vector3::Lerp(defaultPosition, scoped, 2 * heldSeconds)
                                             : defaultPosition);
}

}  // namespace game
