#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Routine.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RaycastHit.h"
#include "online/session/MouseLook.h"
#include "online/session/bl_FirstPersonControllerBase.h"

namespace game::TarnwickOnline {

class bl_Footstep;
class bl_Ladder;
class bl_PlayerReferences;

// Moves this device's player as his keys and sticks say. The avatars of other players follow what their devices send.
// Speeds are in metres a second, times in seconds.
class bl_FirstPersonController : public bl_FirstPersonControllerBase {
public:
    // --- Walking ---
    float runSpeed = 8, stealthSpeed = 1, crouchSpeed = 2;
    float acceleration = 9;
    float m_StickToGroundForce = 5;
    // --- Crouching and sliding ---
    float crouchHeight = 1.4f, crouchTransitionSpeed = 0.25f;
    bool canSlide = true;
    float slideSpeed = 10, slideTime = 0.75f, slideFriction = 10;
    float slideCoolDown = 1.2f;  // pause after a slide, as a multiple of slideTime
    float slideCameraTiltAngle = -22;
    // --- Jumping and falling ---
    float jumpSpeed = 6.5f, JumpMinRate = 0.82f;
    float m_GravityMultiplier = 2;
    float jumpMomentumBooster = 2, momentunDecaySpeed = 5, AirControlMultiplier = 0.8f;
    bool FallDamage = true;
    float SafeFallDistance = 3, DeathFallDistance = 15;
    Vector2 dropTiltSpeedRange{20, 60};
    float dropControlSpeed = 25;
    float climbSpeed = 3;
    // --- The view ---
    bool RunFovEffect = true;
    float runFOVAmount = 8;                           // degrees
    float landingBob = 0.12f, landingBobTime = 0.1f;  // metres; the way down and the way up
    MouseLook mouseLook;
    Ref<Transform> headRoot;

    Ref<bl_Footstep> footstep;
    AudioClipRef jumpSound, landSound, slideSound;

    bool HasMovementInput() const override { return input.Length() > 0.05f; }
    float GetSpeedOnState(PlayerState state, bool withWeight) const;
    float GetCurrentSpeed() const { return speed; }

    void DoJump() override;
    void DoJetpackJump(float force) override;
    void ApplyVelocity(Vector3 newVelocity) override;
    void PlatformJump(float force);  // throws the player up; the landing does not hurt
    void DoSlide();
    void DoDrop();
    void DoGliding();
    void Stop();
    void MoveToInstantly(Vector3 position) override;

    void Wake() override;
    void OnEnable() override;
    void Update() override;
    void PhysicsStep() override;
    void LateUpdate() override;
    void OnControllerHit(const ControllerHit& hit) override;
    void OnTriggerEnter(Collider& other) override;

private:
    bool CanMove() const { return own && body && body->IsActiveAndEnabled(); }
    bool IsFree() const { return !finished && !BlockMovement; }

    // --- What the player wants ---
    void HearJumpKey();
    void ReadInput();
    void ChooseState();
    float WantedSpeed() const;
    void SetSpeed(float wanted);
    float MoveSpeedMult() const;
    void TakeWeight();  // of the gun in the player's hands

    // --- On the ground and in the air ---
    RaycastHit FindGround() const;
    bool IsOnGround() const;
    void WatchGround();
    void TakeStep();              // the player's part of a physics step
    Vector3 Advance(float time);  // changes the velocity, and returns the way of this time
    void BeginFall();
    void Land();
    void StepOnGround();
    void SlipFromSteepSlope();
    void StepInAir();
    void StepDropping();
    void StepGliding();
    void LeaveGround(float upwards);
    Routine Slide();
    Routine ChangeHeight(bool low);

    // --- On a ladder ---
    Routine TakeLadder(Vector3 place);
    void Climb();
    Routine StepOff();
    Routine GlideTo(Vector3 place);  // moves the player there, through whatever is in the way
    void LetGo();
    void EndClimb();

    // --- The view ---
    void Look();
    void WidenView();
    Routine BobAtLanding();
    void FetchSettings();
    void OnRoundEnd();

    Ref<CharacterController> body;
    Ref<bl_PlayerReferences> parts;
    // Whether this is the avatar of this device's player. Stays false for another player's, also when he has left.
    bool own = false;
    bool finished = false;

    Vector2 input;            // x right, y ahead
    Vector3 steering;         // the input in world directions, along the slope
    Vector3 targetDirection;  // metres a second
    Vector3 moveDirection;    // follows targetDirection
    Vector3 momentum;         // added to `steering` by a jump
    Vector3 surfaceNormal;    // of the flattest surface that the player touched last
    float speed = 4, desiredSpeed = 4, weaponWeight = 0;

    bool wantsJump = false, rises = false;
    bool jumpImmune = false;  // the next landing does not hurt
    float thrust = 0;         // upward speed that the jetpack keeps up until the end of the frame; 0: none
    int physicsSteps = 0;     // in this frame
    double lastJumpTime = 0, lastSlideTime = -10;
    float slideForce = 0;

    bool wasOnGround = true, hasLanded = false;
    float fallTop = 0;  // highest point since the player left the ground
    double fallBegan = 0;

    Ref<bl_Ladder> m_Ladder;
    RoutineHandle gliding;

    PlayerState lastState = PlayerState::Idle;
    float standingHeight = 2, standingStep = 0.4f, eyeHeight = 1.7f, wider = 0;
    float bob = 0, lowered = 0;  // metres by which the eyes are lower: after a landing, while crouching
    RoutineHandle bobbing, sliding, crouching;
};

}  // namespace game::TarnwickOnline
