/*
 * Sets a crosshair by chasing targets: each frame Wanted turns the player's state into a size, two
 * visibilities and a scale, and Tick moves the shown values part of the way there. The size goes
 * through a spring, the other three are interpolated. The movement behaviour is looked up in Tick,
 * since Element doesn't provide it.
 */
#include "weapons/hud/Crosshair.h"

#include <algorithm>

#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/MovementBehaviour.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

// The order of the returns decides which state wins: aiming hides crosshair and dot, a holstered
// weapon leaves only the dot, and running skips the walking addition and the busy check. The dot
// is wanted in every case but aiming.
Crosshair::Aim Crosshair::Wanted() const {
    const CharacterBehaviour& player = *characterBehaviour;
    float size = defaultScale + spreadIncrease.Evaluate(float(player.GetShotsFired()));
    if (player.IsAiming()) return {size, 0, 0, 0};
    const float speed = movementBehaviour->GetVelocity().y;
    // Falling counts in full, rising only up to a speed of 1: with the default 50, a rise at 0.5
    // adds 25 and a fall adds 50.
    const float inAir = jumpingScaleAddition * (speed < 0 ? 1 : std::min(speed, 1.0f));
    const bool grounded = movementBehaviour->IsGrounded();
    if (player.IsCrouching()) size += crouchingScaleAddition;
    if (player.IsHolstered()) return {size, 0, 1, 0};
    if (player.IsRunning()) return {size + runningScaleAddition + (grounded ? 0 : inAir), disabledVisibility, 1, 1};
    size += grounded ? movementScaleAddition * player.GetInputMovement().SqrLength() : inAir;
    const bool busy = player.IsInspecting() || player.IsReloading() || player.IsMeleeing() ||
                      player.IsThrowingGrenade() || player.IsLowered();
    return {size, busy ? disabledVisibility : 1, 1, 1};
}

void Crosshair::Tick() {
    if (!movementBehaviour && characterBehaviour)
        movementBehaviour = characterBehaviour->GetComponent<MovementBehaviour>();
    if (!crosshairCanvasGroup || !dotCanvasGroup || !mainRectTransform || !movementBehaviour)
        return Log::ReferenceError(*this);
    const Aim aim = Wanted();
    const float time = Time().Delta();
    // The factor is a share of the remaining distance: with the defaults and a frame of 0.01 s,
    // the dot covers 0.5 of it and the crosshair 0.07.
    dotVisibility = Math::Lerp(dotVisibility, aim.dot, time * interpolationSpeedDot);
    crosshairLocalScale = Math::Lerp(crosshairLocalScale, aim.scale, time * interpolationSpeed);
    crosshairVisibility = Math::Lerp(crosshairVisibility, Math::Clamp01(aim.crosshair), time * interpolationSpeed);

    // The limits apply to the finished sum: with the defaults, crouching still wants 50 - 20 = 30
    // and gets 50.
    springCrosshairSizeDelta.UpdateEndValue(Vector3::One * Math::Clamp(aim.size, minMaxScale.x, minMaxScale.y));
    mainRectTransform->SetSizeDelta(Vector2(springCrosshairSizeDelta.Evaluate(interpolationSizeDelta)));
    mainRectTransform->transform.SetLocalScale(Vector3::One * crosshairLocalScale);
    crosshairCanvasGroup->alpha = crosshairVisibility;
    dotCanvasGroup->alpha = dotVisibility;
}

}  // namespace game::Ombrevo::Kestrune
