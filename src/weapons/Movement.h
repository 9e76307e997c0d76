#pragma once

#include "engine/base/Routine.h"
#include "weapons/MovementBehaviour.h"

namespace engine {
class CharacterController;
}

namespace game::Ombrevo::Kestrune {

class Character;
class CharacterBehaviour;
class WeaponBehaviour;

// The speeds of the offline player that Movement::ModifySpeed changes together.
struct MovementSpeeds {
    // Part of the difference to the wanted speed that is removed in a second.
    float acceleration = 9;
    float accelerationInAir = 3;
    float deceleration = 11;
    // Speeds in metres a second.
    float speedWalking = 4;
    float speedAiming = 3.2f;
    float speedCrouching = 3.5f;
    float speedRunning = 6.8f;
};

// Moves the offline player: walking, running, crouching, jumping, the jetpack's thrust and free flight. It counts in
// real time, so slow motion does not slow the player.
class Movement : public MovementBehaviour, public MovementSpeeds {
public:
    float walkingMultiplierForward = 1;
    float walkingMultiplierSideways = 1;
    float walkingMultiplierBackwards = 1;
    float airControl = 0.8f;
    float gravity = 1.1f;              // metres a second squared, while falling
    float jumpGravity = 1;             // metres a second squared, while rising
    float jumpForce = 100;             // height of a jump in metres
    float stickToGroundForce = 0.03f;  // metres that the player is pressed down in a sixtieth of a second
    bool canCrouch = true;
    bool canCrouchWhileFalling = false;
    bool canJumpWhileCrouching = true;
    float crouchHeight = 1;
    uint32_t crouchOverlapsMask = 1;  // layers above the head that keep the player from standing up
    float rigidbodyPushForce = 1;
    float flightSensetivity = 10;
    Ref<Camera> camera;  // in free flight the player rises and falls along its view
    Vector3 additionalVelocity;
    bool OnTrain = false;

    CharacterController* Controller() const { return controller.Get(); }
    float DefaultWalkingSpeed() const { return defaults.speedWalking; }
    float DefaultRunningSpeed() const { return defaults.speedRunning; }
    float DefaultAcceleration() const { return defaults.acceleration; }

    // Throws the player, or stops him if the velocity is zero.
    void ApplyVelocity(Vector3 newVelocity);
    // Multiplies all speeds. Several calls multiply them further, until DiscardSpeedModification restores them.
    void ModifySpeed(float factor);
    void DiscardSpeedModification();
    void SetAcceleration(float newAcceleration) { acceleration = newAcceleration; }
    void SetMovementSpeed(float newSpeed) { speedWalking = newSpeed; }

    float GetLastJumpTime() const override { return lastJumpTime; }
    float GetMultiplierForward() const override { return walkingMultiplierForward; }
    float GetMultiplierSideways() const override { return walkingMultiplierSideways; }
    float GetMultiplierBackwards() const override { return walkingMultiplierBackwards; }
    Vector3 GetVelocity() const override;
    bool IsGrounded() const override;
    bool WasGrounded() const override { return wasGrounded; }
    bool IsJumping() const override { return jumping; }
    bool CanCrouch(bool newCrouching) const override;
    bool IsCrouching() const override { return crouching; }
    void Jump() override;
    void JeckPackBoost(float boost) override;
    void Crouch(bool newCrouching) override;
    void TryCrouch(bool newCrouching) override;
    void TryToggleCrouch() override { TryCrouch(!crouching); }

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnControllerHit(const ControllerHit& hit) override;

protected:
    virtual void Move();
    virtual void Displace(Vector3 way);  // moves the body by the way of this frame

    Ref<CharacterController> controller;
    Vector3 velocity;

private:
    Vector3 WalkingVelocity(Vector2 input) const;
    Vector3 WantedVelocity(Vector2 input) const;
    bool IsFlying() const;  // with the free camera
    void ChangeVelocity(float time);
    Routine StandUpWhenPossible();

    Ref<CharacterBehaviour> playerCharacter;
    Ref<Character> character;  // playerCharacter if it is the offline player, else null
    Ref<WeaponBehaviour> equippedWeapon;
    MovementSpeeds defaults;
    float defaultAirControl = 0.8f;
    float standingHeight = 1.9f;
    bool isGrounded = false, wasGrounded = false;
    bool jumping = false, crouching = false;
    Vector3 gainedVelocity;  // difference between the velocity at the end of the last frame and its average
    float thrust = 0;        // upward speed that the jetpack keeps up until the end of the frame; 0: none
    float lastJumpTime = 0;
    RoutineHandle standingUp;
};

}  // namespace game::Ombrevo::Kestrune
