#include "weapons/Movement.h"

#include <algorithm>
#include <cmath>

#include "content/SaveManager.h"
#include "core/UsualFrame.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "menu/CurrentGameData.h"
#include "player/Character.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/hands/GrabHands.h"
#include "weapons/kit/GameModeService.h"
#include "world/LooseThing.h"

namespace game::Ombrevo::Kestrune {

// Returns real seconds, at most a third: after a long stall the player goes on from where he was.
static float FrameTime() { return std::min(Time().RealDelta(), 1 / 3.0f); }

void Movement::Wake() {
    controller = GetComponent<CharacterController>();
    playerCharacter = CharacterOf(*this);
    character = GetComponent<Character>();
}

void Movement::Start() {
    defaultAirControl = airControl;
    standingHeight = controller->Height();
    defaults = *this;
}

// Returns the average velocity of the last frame, but in the air the velocity at its end: fans and tornados go on from
// there.
Vector3 Movement::GetVelocity() const {
    if (!controller) return {};
    return controller->Velocity() * Time().Scale() + (IsGrounded() ? Vector3() : gainedVelocity);
}

bool Movement::IsGrounded() const { return controller && controller->IsGrounded(); }

void Movement::Update() {
    if (!playerCharacter || !controller) return;
    if (*SaveManager::isLoading) return;  // the ground may not be loaded yet
    auto* inventory = playerCharacter->GetInventory();
    equippedWeapon = inventory ? inventory->GetEquipped() : nullptr;
    isGrounded = IsGrounded();
    if (isGrounded && !wasGrounded) {
        jumping = false;
        lastJumpTime = 0;
    } else if (!isGrounded && wasGrounded) {
        lastJumpTime = float(Time().Now());
        if (!jumping) velocity.y = 0;  // walked off a ledge
    }
    Move();
    wasGrounded = isGrounded;
}

Vector3 Movement::WalkingVelocity(Vector2 input) const {
    return {input.x * speedWalking * walkingMultiplierSideways, 0,
            input.y * speedWalking * (input.y > 0 ? walkingMultiplierForward : walkingMultiplierBackwards)};
}

Vector3 Movement::WantedVelocity(Vector2 input) const {
    const Vector3 way{input.x, 0, input.y};
    const Vector3 wanted = playerCharacter->IsRunning()  ? way * speedRunning
                           : crouching                   ? way * speedCrouching
                           : playerCharacter->IsAiming() ? way * speedAiming
                                                         : WalkingVelocity(input);
    return transform.TransformDirection(wanted) * (equippedWeapon ? equippedWeapon->GetMultiplierMovementSpeed() : 1);
}

bool Movement::IsFlying() const { return character && character->freeCamMode; }

// A long frame is divided into usual ones, so that the player jumps and runs as far at every frame rate.
void Movement::Move() {
    const float time = FrameTime();
    const int parts = std::max(int(std::lround(time / UsualFrame)), 1);
    Vector3 average;
    for (int part = 0; part < parts; ++part) {
        if (part > 0 && thrust > 0) JeckPackBoost(thrust);
        ChangeVelocity(time / float(parts));
        average += velocity / float(parts);
    }
    thrust = 0;
    gainedVelocity = velocity - average;
    Vector3 way = (average + additionalVelocity) * time;
    // In short frames, too, the feet must reach the next step of a stair.
    if (IsGrounded() && !jumping && !IsFlying()) way.y = -stickToGroundForce * std::max(time / UsualFrame, 1.0f);
    Displace(way);
}

void Movement::ChangeVelocity(float time) {
    const bool flying = IsFlying();
    airControl = flying ? 1 : defaultAirControl;
    const Vector2 input = Vector2::ClampLength(playerCharacter->GetInputMovement(), 1);
    const Vector3 wanted = WantedVelocity(input);
    if (!isGrounded) {
        velocity += wanted * (accelerationInAir * airControl * time);
        velocity.y -= (velocity.y >= 0 ? jumpGravity : gravity) * time;
    }
    if (flying || (isGrounded && !jumping)) {
        const float partOfFrame = Math::Clamp01(UsualFrame * (wanted.SqrLength() > 0 ? acceleration : deceleration));
        const float part = 1 - std::pow(1 - partOfFrame, time / UsualFrame);
        velocity.x += (wanted.x - velocity.x) * part;
        velocity.z += (wanted.z - velocity.z) * part;
    }
    if (flying) {
        velocity.y = camera ? flightSensetivity * input.y * camera->transform.Forward().y : 0;
        if (velocity.y > 0 && isGrounded) Jump();
    }
    if (isGrounded && jumping) {  // in the next part of the frame, the player is in the air
        isGrounded = false;
        lastJumpTime = float(Time().Now());
    }
}

void Movement::Displace(Vector3 way) {
    constexpr float fastestFall = 60;  // metres a second
    if (*CurrentGameData::SingleModType == SingleModType::PvpArena)
        way *= 5;
    else
        way.y = std::max(way.y, -fastestFall * FrameTime());
    if (*GrabHands::IsGrabbing)
        velocity = {};  // the hands carry the player, who falls from rest when they let go
    else if (controller->Enabled())
        controller->Move(way);
}

void Movement::Jump() {
    if ((crouching && !canJumpWhileCrouching) || !IsGrounded()) return;
    jumping = true;
    velocity.y = std::sqrt(2 * jumpForce * jumpGravity);
    lastJumpTime = float(Time().Now());
}

void Movement::JeckPackBoost(float boost) {
    const Vector2 input = Vector2::ClampLength(playerCharacter->GetInputMovement(), 1);
    velocity = transform.TransformDirection(WalkingVelocity(input)).WithY(boost);
    thrust = boost;
    jumping = true;
}

void Movement::ApplyVelocity(Vector3 newVelocity) {
    velocity = newVelocity;
    thrust = 0;
    jumping = true;
    lastJumpTime = float(Time().Now());
}

void Movement::ModifySpeed(float factor) {
    for (float* speed : {&acceleration, &accelerationInAir, &deceleration, &speedWalking, &speedAiming, &speedCrouching,
                         &speedRunning})
        *speed *= factor;
}

void Movement::DiscardSpeedModification() { static_cast<MovementSpeeds&>(*this) = defaults; }

bool Movement::CanCrouch(bool newCrouching) const {
    if (!canCrouch) return false;
    if (!IsGrounded() && !canCrouchWhileFalling) return false;
    if (newCrouching) return true;
    const float size = transform.LossyScale().y;  // some forms are larger than the player
    return Physics()
        .OverlapSphere(transform.Position() + Vector3::Up * (standingHeight * size), controller->Radius() * size,
                       crouchOverlapsMask, Triggers::Ignore, 1)
        .empty();
}

void Movement::Crouch(bool newCrouching) {
    crouching = newCrouching;
    controller->SetHeight(crouching ? crouchHeight : standingHeight);
    controller->SetCenter({0, controller->Height() / 2, 0});
}

void Movement::TryCrouch(bool newCrouching) {
    if (newCrouching) {
        standingUp.Stop();
        if (!crouching && CanCrouch(true)) Crouch(true);
    } else if (crouching && !standingUp.IsRunning()) {
        standingUp = StartRoutine(StandUpWhenPossible());
    }
}

Routine Movement::StandUpWhenPossible() {
    while (!CanCrouch(false)) co_await NextFrame();
    Crouch(false);
}

void Movement::OnControllerHit(const ControllerHit& hit) {
    if (velocity.y > 0 && hit.normal.y < -0.5f) velocity.y = 0;  // the head has hit a ceiling
    LooseThing::WalkInto(hit, velocity.Length(), rigidbodyPushForce);
}

}  // namespace game::Ombrevo::Kestrune
