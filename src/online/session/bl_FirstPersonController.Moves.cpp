// Moves of this device's player besides running and jumping: he slides, drops like a stone and glides.
#include <algorithm>

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_Footstep.h"

namespace game::TarnwickOnline {

void bl_FirstPersonController::DoSlide() {
    if (!CanMove() || !canSlide || rises || Time().Now() < lastSlideTime + slideTime * slideCoolDown) return;
    const Vector3 knees = transform.Position() + Vector3::Up * 0.5f;
    if (Physics().Raycast({knees, transform.Forward()}, body->Radius() + 1,
                          QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts), Triggers::Ignore))
        return;
    sliding.Stop();
    sliding = StartRoutine(Slide());
}

Routine bl_FirstPersonController::Slide() {
    slideForce = slideSpeed;
    SetSpeed(slideForce);
    State = PlayerState::Sliding;
    mouseLook.SetTiltAngle(slideCameraTiltAngle);
    mouseLook.onlyCameraTransform = true;
    if (footstep) footstep->Play(slideSound, 0.7f);
    crouching.Stop();
    crouching = StartRoutine(ChangeHeight(true));
    co_await Seconds(slideTime);
    if (State == PlayerState::Sliding) State = PlayerState::Idle;
    lastSlideTime = Time().Now();
    mouseLook.SetTiltAngle(0);
    mouseLook.PortBodyOrientationToCamera();
    crouching.Stop();
    crouching = StartRoutine(ChangeHeight(false));
}

// Crouches or stands up again. The player stands up as soon as there is room above his head.
Routine bl_FirstPersonController::ChangeHeight(bool low) {
    const float from = body->Height(), to = low ? crouchHeight : standingHeight;
    const Vector3 top = Vector3::Up * from;
    while (!low &&
           Physics().Raycast({transform.Position() + top, Vector3::Up}, standingHeight - from + 0.05f,
                             QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts), Triggers::Ignore))
        co_await NextFrame();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min(part + Time().Delta() / crouchTransitionSpeed, 1.0f);
        const float height = Math::Lerp(from, to, part);
        body->SetHeight(height);
        body->SetCenter({0, height / 2, 0});
        lowered = standingHeight - height;
    }
}

void bl_FirstPersonController::DoDrop() {
    if (!CanMove()) return;
    if (IsOnGround()) return Log::Info("Can't drop when player is in a surface");
    State = PlayerState::Dropping;
}

void bl_FirstPersonController::DoGliding() {
    if (!CanMove()) return;
    if (IsOnGround()) return Log::Info("Can't gliding when player is in a surface");
    State = PlayerState::Gliding;
}

// The steeper the player looks down, the faster he drops.
void bl_FirstPersonController::StepDropping() {
    const float tilt = Math::Clamp01(mouseLook.VerticalAngle() / 90);
    const float pull = m_GravityMultiplier * Math::Lerp(dropTiltSpeedRange.x, dropTiltSpeedRange.y, tilt);
    const Vector3 ahead = headRoot ? headRoot->Forward().WithY(0) : transform.Forward();
    const float step = Time().PhysicsStep();
    targetDirection = Physics().Gravity() * (pull * step) + ahead * (Math::Clamp01(input.y) * dropControlSpeed);
    body->Move(targetDirection * step);
}

void bl_FirstPersonController::StepGliding() {
    const float step = Time().PhysicsStep();
    const Vector3 wanted = transform.TransformDirection({input.x, 0, input.y}) * (AirControlMultiplier * 5 * speed);
    targetDirection = wanted.WithY(Physics().Gravity().y * m_GravityMultiplier * 15 * step);
    body->Move(targetDirection * step);
}

}  // namespace game::TarnwickOnline
