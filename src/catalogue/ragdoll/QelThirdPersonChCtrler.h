#pragma once

#include "catalogue/ragdoll/IQelRagdoll.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/physics/CharacterController.h"

namespace game {

namespace Tessiq::Flomerant::Scripts::Charachter {

// A character that other code steers.
class IQelThirdPerson {
public:
    virtual ~IQelThirdPerson() = default;
    virtual void Move(Vector3 move, bool crouch, bool jump) = 0;  // `move`: direction in the world, of length 1 at most
};

// Moves a character: on the ground with the motion of its animation, in the air with its own velocity. Tells the
// animator how the character moves.
class QelThirdPersonBase : public Component, public IQelRagdollCharacter, public IQelThirdPerson {
public:
    Vector3 CharacterVelocity() const override { return _onGround ? PlayerVelocity() : _airVelocity; }
    void CharacterEnable(bool on) override { _enabled = on; }
    void Move(Vector3 move, bool crouch, bool jump) override;

    void Wake() override;
    void PhysicsStep() override;

protected:
    virtual Vector3 PlayerVelocity() const = 0;
    virtual bool PlayerTouchGound() const = 0;
    virtual void ApplyCapsuleHeight() = 0;
    virtual void UpdatePlayerPosition(Vector3 delta) = 0;

    Ref<Animator> _animator;
    bool _enabled = true;
    bool _firstAnimatorFrame = true;
    Vector3 _airVelocity;

private:
    static constexpr float JumpPower = 5, AirSpeed = 5, AirControl = 2;
    static constexpr float StationaryTurnSpeed = 180, MovingTurnSpeed = 360;  // degrees a second
    static constexpr float RunCycleLegOffset = 0.2f;

    void TellAnimator(const AnimatorStateInfo& state);
    void ApplyRootMotion();

    bool _onGround = true;
    Vector3 _moveInput;
    bool _crouch = false, _jump = false;
    float _turnAmount = 0, _forwardAmount = 0;
    bool _jumpPressed = false;
};

// A character with an upright capsule as its body.
class QelThirdPersonChCtrler : public QelThirdPersonBase {
public:
    void CharacterEnable(bool) override {}  // goes on while the character is a ragdoll

    void Wake() override;

protected:
    Vector3 PlayerVelocity() const override;
    bool PlayerTouchGound() const override;
    void ApplyCapsuleHeight() override;
    void UpdatePlayerPosition(Vector3 delta) override;

    Ref<CharacterController> _characterController;
};

}  // namespace Tessiq::Flomerant::Scripts::Charachter

namespace TessiqCOnline::Flomerant::Scripts::Charachter {

// The character of a room, which its ragdoll switches off and on.
class QelThirdPersonChCtrler : public Tessiq::Flomerant::Scripts::Charachter::QelThirdPersonChCtrler {
public:
    void CharacterEnable(bool on) override;
};

}  // namespace TessiqCOnline::Flomerant::Scripts::Charachter

}  // namespace game
