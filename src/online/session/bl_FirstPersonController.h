#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Routine.h"
#include "online/session/MouseLook.h"
#include "online/session/bl_FirstPersonControllerBase.h"

namespace game::TarnwickOnline {

// Moves the own player after what he wants. The copies of others follow what their players send. Speeds are in metres a
// second, times in seconds.
class bl_FirstPersonController : public bl_FirstPersonControllerBase {
public:
    // --- Walking ---
    float runSpeed = 8, stealthSpeed = 1, crouchSpeed = 2, climbSpeed = 1;
    float acceleration = 9;
    float m_StickToGroundForce = 5;
    // --- Crouching and sliding ---
    float crouchHeight = 1.4f, crouchTransitionSpeed = 0.25f;
    bool KeepToCrouch = true, canStealthMode = true, canSlide = true;
    float slideSpeed = 10, slideTime = 0.75f, slideFriction = 10;
    float slideCoolDown = 1.2f;  // of the time that a slide lasts
    float slideCameraTiltAngle = -22;
    // --- Jumping and falling ---
    float jumpSpeed = 8, JumpMinRate = 0.82f;
    float m_GravityMultiplier = 2;
    float jumpMomentumBooster = 2, momentunDecaySpeed = 5, AirControlMultiplier = 0.8f;
    bool FallDamage = true;
    float SafeFallDistance = 3, DeathFallDistance = 15;
    Vector2 dropTiltSpeedRange{20, 60};
    float dropControlSpeed = 25;
    // --- The view ---
    bool RunFovEffect = true;
    float runFOVAmount = 8;  // degrees
    MouseLook mouseLook;
    Ref<Transform> headRoot, CameraRoot;

    AudioClipRef jumpSound, landSound, slideSound;

    Vector3 TotalVelocity;  // with what he stands on

    bool HasMovementInput() const override;
    float GetSpeedOnState(PlayerState state, bool withWeight) const;
    float GetCurrentSpeed() const;

    void DoJump() override;
    void DoJetpackJump(float force) override;
    void ApplyVelocity(Vector3 newVelocity) override;
    void PlatformJump(float force);  // at his next step on the ground; the landing does not hurt
    void DoSlide();
    void DoDrop();
    void DoGliding();
    void Stop();
    void MoveToInstantly(Vector3 position) override;

    void Wake() override;
    void Update() override;
    void LateUpdate() override;

private:
    bool own = false;  // not the copy of another player, also when he has left
    Ref<CharacterController> body;
    Vector3 moveDirection;  // metres a second
};

}  // namespace game::TarnwickOnline
