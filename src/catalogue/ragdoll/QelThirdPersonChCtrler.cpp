/*
 * Turns the steering input into animator parameters and the resulting motion into movement of the
 * character. Move only stores the input; PhysicsStep reads it, decides between ground, jump and
 * air, and informs the animator. The animator then calls ApplyRootMotion, which does the actual
 * moving through UpdatePlayerPosition. Both steps share _onGround, _airVelocity and _jumpPressed.
 */
#include "catalogue/ragdoll/QelThirdPersonChCtrler.h"

#include <cmath>
#include <limits>

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::Tessiq::Flomerant::Scripts::Charachter {

namespace {
const AnimatorName forward("Forward"), turn("Turn"), crouch("Crouch"), onGround("OnGround"), jump("Jump"),
    jumpLeg("JumpLeg"), capsuleY("CapsuleY"), grounded("Base Layer.Grounded.Grounded");
}

void QelThirdPersonBase::Wake() {
    _animator = Ref<Animator>(GetComponentInChildren<Animator>(true));
    if (_animator) _animator->OnRootMotion.Add(*this, &QelThirdPersonBase::ApplyRootMotion);
}

void QelThirdPersonBase::Move(Vector3 move, bool crouching, bool jumping) {
    _moveInput = move;
    _crouch = crouching;
    _jump = jumping;
}

void QelThirdPersonBase::PhysicsStep() {
    if (!_enabled || !_animator) return;
    const float step = Time().Delta();
    // _jumpPressed stays set until ApplyRootMotion has moved the character once. Without it, a
    // second physics step before that move would still find the ground and cancel the jump.
    _onGround = !_jumpPressed && PlayerTouchGound();
    _animator->SetBool(crouch, _crouch);
    ApplyCapsuleHeight();
    const AnimatorStateInfo state = _animator->CurrentState();
    const bool walks = state.Is(grounded);
    if (walks) {
        // Uses the amounts of the previous step. With _forwardAmount 0.5 the speed is 270, halfway
        // between 180 and 360.
        const float speed = Math::Lerp(StationaryTurnSpeed, MovingTurnSpeed, _forwardAmount);
        transform.Rotate({0, _turnAmount * speed * step, 0});
    }
    const Vector3 local = transform.InverseTransformDirection(_moveInput);
    _forwardAmount = local.z;
    _turnAmount = local.x == 0 || local.z == 0 ? 0 : std::atan2(local.x, local.z);
    if (_onGround && walks && _jump && !_crouch) {
        // The velocity must be read before _onGround is cleared, because CharacterVelocity then
        // returns _airVelocity instead of the speed on the ground.
        _airVelocity = CharacterVelocity() + Vector3::Up * JumpPower;
        _jump = _onGround = false;
        _jumpPressed = true;
    } else if (!_onGround) {
        // Steering bends only the horizontal velocity; WithY keeps the vertical part for the jump
        // and gravity.
        _airVelocity = Vector3::Lerp(_airVelocity, _moveInput * AirSpeed, AirControl * step).WithY(_airVelocity.y);
    }
    TellAnimator(state);
}

void QelThirdPersonBase::TellAnimator(const AnimatorStateInfo& state) {
    const float step = Time().Delta();
    _animator->SetFloat(forward, _forwardAmount, 0.1f, step);
    _animator->SetFloat(turn, _turnAmount, 0.1f, step);
    _animator->SetBool(onGround, _onGround);
    if (!_onGround) {
        _animator->SetFloat(jump, CharacterVelocity().y);
    } else {
        // The sign of the value tells which leg leads. A normalizedTime of 2.5 gives 0.7 and a
        // negative amount, 2.1 gives 0.3 and a positive one.
        const bool leftLeg = Math::Repeat(state.normalizedTime + RunCycleLegOffset, 1) < 0.5f;
        _animator->SetFloat(jumpLeg, leftLeg ? _forwardAmount : -_forwardAmount);
    }
}

void QelThirdPersonBase::ApplyRootMotion() {
    const float step = Time().Delta();
    if (step < std::numeric_limits<float>::min()) return;
    _airVelocity += Physics().Gravity() * step;
    Vector3 delta = _airVelocity * step;
    // The extra 5 units a second downwards press the character onto the ground, so that it keeps
    // contact on slopes and steps.
    if (_onGround) delta = _animator->DeltaPosition() + Vector3::Down * (5 * step);
    if (_firstAnimatorFrame) delta = {0, delta.y, 0};
    _firstAnimatorFrame = false;
    UpdatePlayerPosition(delta);
    transform.SetRotation(transform.Rotation() * _animator->DeltaRotation());
    _jumpPressed = false;
}

void QelThirdPersonChCtrler::Wake() {
    QelThirdPersonBase::Wake();
    _characterController = Ref<CharacterController>(GetComponent<CharacterController>());
    if (!_characterController) return;
    constexpr std::string_view text = "You do not needed to attach '{0}' to controller with 'CharacterController'";
    if (GetComponent<CapsuleCollider>()) Log::Warning(Format(text, "CapsuleCollider"));
    if (GetComponent<Body>()) Log::Warning(Format(text, "rigidbody"));
}

Vector3 QelThirdPersonChCtrler::PlayerVelocity() const {
    return _characterController ? _characterController->Velocity() : Vector3::Zero;
}

bool QelThirdPersonChCtrler::PlayerTouchGound() const {
    return _characterController && _characterController->IsGrounded();
}

void QelThirdPersonChCtrler::ApplyCapsuleHeight() {
    if (!_characterController || !_animator->HasParameter(capsuleY)) return;
    const float height = _animator->GetFloat(capsuleY);
    _characterController->SetHeight(height);
    // Half the height plus 0.03 keeps the lower end 0.03 above the origin at any height: for 1.8
    // the center is at 0.93.
    _characterController->SetCenter(_characterController->Center().WithY(height * 0.5f + 0.03f));
}

void QelThirdPersonChCtrler::UpdatePlayerPosition(Vector3 delta) {
    if (_characterController && _characterController->Enabled()) {
        _characterController->Move(delta);
        if (!_characterController->IsGrounded()) return;
    }
    // Reached on the ground, or when no enabled controller can move. Clearing the velocity keeps
    // the gravity that ApplyRootMotion adds each time from building up.
    _airVelocity = Vector3::Zero;
}

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter

namespace game::TessiqCOnline::Flomerant::Scripts::Charachter {

void QelThirdPersonChCtrler::CharacterEnable(bool on) {
    _enabled = on;
    if (_characterController) _characterController->SetEnabled(on);
    // Makes the next root motion drop its horizontal part, so the character doesn't jump sideways
    // when it is switched on again.
    if (on) _firstAnimatorFrame = true;
}

}  // namespace game::TessiqCOnline::Flomerant::Scripts::Charachter
