#include "online/session/bl_WeaponMovements.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_Gun.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

void bl_WeaponMovements::Wake() {
    restPosition = transform.LocalPosition();
    restRotation = transform.LocalRotation();
}

bool bl_WeaponMovements::IsRunning(const bl_Gun& gun) const {
    const auto* player = GetComponentInParent<bl_PlayerReferences>(true);
    const auto* legs = player ? player->firstPersonController.Get() : nullptr;
    return legs && legs->Velocity.Length() > 1 && legs->isGrounded && legs->State == PlayerState::Running &&
           !gun.isFiring && !gun.isAiming;
}

void bl_WeaponMovements::LateUpdate() {
    const auto* gun = GetComponentInParent<bl_Gun>(true);
    if (!gun) return;
    const float time = Time().SmoothDelta();
    const bool running = IsRunning(*gun);
    if (running && std::exchange(defaultState, false)) acceleration = 0;
    if (!running) defaultState = true;
    acceleration = Math::Lerp(acceleration, 1, time * accelerationMultiplier);
    const float follow = running ? accelerationCurve(acceleration) * time * InSpeed : time * OutSpeed;
    const bool reloads = gun->isReloading;
    const Vector3 place = running ? restPosition + (reloads ? moveToReload : moveTo) : restPosition;
    const Quaternion turn =
        running ? restRotation * Quaternion::Euler(reloads ? rotateToReload : rotateTo) : restRotation;
    transform.SetLocalRotation(Quaternion::Slerp(transform.LocalRotation(), turn, follow * rotationSpeedMultiplier));
    transform.SetLocalPosition(Vector3::Lerp(transform.LocalPosition(), place, Math::Clamp01(follow)));
}

}  // namespace game::TarnwickOnline
