#include "online/session/bl_FirstPersonController.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/bl_GameInput.h"

namespace game::TarnwickOnline {

void bl_FirstPersonController::Wake() {
    body = GetComponent<CharacterController>();
    own = isMine();
    if (own && headRoot) mouseLook.Init(transform, *headRoot);
}

bool bl_FirstPersonController::HasMovementInput() const {
    return Vector2(bl_GameInput::Horizontal(), bl_GameInput::Vertical()).Length() > 0.05f;
}

void bl_FirstPersonController::Update() {
    if (!body || !own) return;
    TotalVelocity = body->Velocity();
    Velocity = (TotalVelocity - PlatformVelocity).WithY(0);
    isGrounded = body->IsGrounded();
    if (isGrounded && moveDirection.y <= 0) State = HasMovementInput() ? PlayerState::Running : PlayerState::Idle;
    if (bl_GameInput::Jump(GameInputType::Down)) DoJump();
}

void bl_FirstPersonController::LateUpdate() {
    if (!body || !body->Enabled() || !own) return;
    const bool free = isControlable && !BlockMovement;
    if (free && headRoot) mouseLook.UpdateLook();
    const float time = Time().Delta();
    const Vector2 input =
        free ? Vector2::ClampLength({bl_GameInput::Horizontal(), bl_GameInput::Vertical()}, 1) : Vector2();
    const Vector3 wanted = transform.TransformDirection({input.x, 0, input.y}) * runSpeed * CustomSpeedMult;
    const float part = Math::Clamp01(acceleration * time);
    moveDirection.x += (wanted.x - moveDirection.x) * part;
    moveDirection.z += (wanted.z - moveDirection.z) * part;
    if (body->IsGrounded() && moveDirection.y <= 0)
        moveDirection.y = -m_StickToGroundForce;
    else
        moveDirection.y += Physics().Gravity().y * m_GravityMultiplier * time;
    body->Move(moveDirection * time);
}

void bl_FirstPersonController::DoJump() { DoJetpackJump(jumpSpeed); }

void bl_FirstPersonController::DoJetpackJump(float force) {
    moveDirection.y = force;
    State = PlayerState::Jumping;
}

void bl_FirstPersonController::ApplyVelocity(Vector3 newVelocity) { moveDirection = newVelocity; }

void bl_FirstPersonController::Stop() {
    moveDirection = {};
    State = PlayerState::Idle;
}

void bl_FirstPersonController::MoveToInstantly(Vector3 position) {
    if (body) body->SetEnabled(false);
    transform.SetLocalPosition(position);
    if (body) body->SetEnabled(true);
}

}  // namespace game::TarnwickOnline
