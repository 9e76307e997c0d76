/*
 * Moves the player by mouse and keys through a CharacterController. Look runs before Walk in each
 * update, so the step already follows the new heading. The fall speed is kept between frames and
 * counts downwards, so a jump makes it negative.
 */
#include "weapons/Walker.h"

#include <algorithm>

#include "engine/base/World.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"

namespace game::Ombrevo::Kestrune {

void Walker::Update() {
    Look();
    Walk();
}

void Walker::Look() {
    const Vector2 motion = Input().MouseDelta() * lookDegrees;
    transform.Rotate({0, motion.x, 0});
    // The limit stops the view short of straight up and down, where it would tip over.
    pitch = std::clamp(pitch - motion.y, -85.0f, 85.0f);
    camera->transform.SetLocalEulerAngles({pitch, 0, 0});
}

void Walker::Walk() {
    auto* controller = GetComponent<CharacterController>();
    // Keeps diagonal steps from being faster: (1, 1) becomes about (0.71, 0.71).
    const Vector2 wish = Vector2::ClampLength({Input().Axis("Horizontal"), Input().Axis("Vertical")}, 1);
    const float speed = Input().Held(Key::LeftShift) ? runSpeed : walkSpeed;
    if (controller->IsGrounded())
        fallSpeed = Input().Pressed(Key::Space) ? -jumpSpeed : 2;  // pressed to the ground on slopes
    fallSpeed -= Physics().Gravity().y * Time().Delta();
    const Vector3 way = transform.TransformDirection({wish.x, 0, wish.y}) * speed + Vector3::Down * fallSpeed;
    // A bump of the head ends the rise at once; otherwise he would hang under the ceiling until
    // gravity had used up the jump.
    if (controller->Move(way * Time().Delta()) & Touched::Above) fallSpeed = std::max(fallSpeed, 0.0f);
}

void Walker::OnControllerHit(const ControllerHit& hit) {
    if (!hit.body || hit.moveDirection.y < -0.3f) return;  // what he stands on is not pushed
    hit.body->AddForceAt(hit.moveDirection.WithY(0) * pushForce * runSpeed, hit.point);
}

}  // namespace game::Ombrevo::Kestrune
