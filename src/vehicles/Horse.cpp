#include "vehicles/Horse.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void Horse::Wake() {
    CarController::Wake();
    if (RB) {
        RB->SetFrozenAxes(RB->FrozenAxes() | Freeze::RotationX | Freeze::RotationZ);
        RB->SetInterpolated(true);
    }
    if (_gallopingSFX) RidingSound::Begin(*_gallopingSFX);
}

void Horse::PhysicsStep() {
    if (playerIn || _currentSpeed >= 0.01f)
        CarController::PhysicsStep();
    else
        _currentSpeed = 0;
}

void Horse::VehiclePhysicsUpdate() {
    if (CarControl && !BlockControl)
        Walk(CarControl->Acceleration - CarControl->BrakeReverse, CarControl->Horizontal);
    else
        Walk(0, 0);
}

void Horse::Walk(float forward, float steer) {
    // Only the rider turns the horse: the ground's friction would slowly turn it to one side.
    RB->SetFrozenAxes(RB->FrozenAxes() | Freeze::RotationY);
    CurrentAcceleration = std::abs(forward);  // other classes read from this whether somebody drives the horse
    const float seconds = Time().Delta(), target = _maxSpeed * forward;
    const float rate = std::abs(target) > std::abs(_currentSpeed) ? _acceleration : _deceleration;
    _currentSpeed = Math::MoveTowards(_currentSpeed, target, rate * seconds);
    if (std::abs(_currentSpeed) > 0.05f) {
        // At least two fifths of the usual turn, so that the horse also gets away from a car that stops it.
        const float share = std::max(std::abs(_currentSpeed) / _maxSpeed, 0.4f * std::abs(forward));
        const float turn = _turnSpeed * steer * Math::Clamp01(share) * seconds;
        RB->TurnTo(Quaternion::Euler({0, RB->Rotation().EulerAngles().y + turn, 0}));
    }
    // Upward speed is taken away in every step: the horse still climbs slopes and kerbs, but they can't throw it into
    // the air.
    RB->SetVelocity((DeckVelocity() + transform.Forward() * _currentSpeed).WithY(std::min(RB->Velocity().y, 0.0f)));
    RB->SetAngularVelocity({});
}

// Stops the horse at what is heavier than itself. It would push buses and tanks away, or throw them up.
void Horse::OnCollisionStay(const Collision& collision) {
    CarController::OnCollisionStay(collision);
    if (!collision.body || collision.body->Mass() <= RB->Mass()) return;
    const Vector3 way = transform.Forward() * std::copysign(1.0f, _currentSpeed);
    const auto isAhead = [&](const ContactPoint& contact) {
        return contact.normal.y < 0.5f && Vector3::Dot(contact.normal, way) < -0.5f;
    };
    if (std::ranges::any_of(collision.contacts, isAhead)) _currentSpeed = 0;
}

RaycastHit Horse::FindGround() const {
    const Vector3 e = _groundCheckExtents;
    for (const Vector3 corner :
         {Vector3(), Vector3(e.x, 0, e.z), Vector3(-e.x, 0, e.z), Vector3(e.x, 0, -e.z), Vector3(-e.x, 0, -e.z)}) {
        const Vector3 from = transform.Position() + Vector3::Up * 0.15f + transform.TransformDirection(corner);
        for (const RaycastHit& hit :
             Physics().RaycastAll({from, Vector3::Down}, _groundCheckDistance, _groundMask, Triggers::Ignore))
            if (hit.body != RB) return hit;
    }
    return {};
}

Vector3 Horse::DeckVelocity() const {
    const RaycastHit ground = FindGround();
    return ground.body && ground.body->IsKinematic() ? ground.body->VelocityAt(transform.Position()) : Vector3::Zero;
}

void Horse::SetPlayerIn(bool inside) {
    CarController::SetPlayerIn(inside);
    if (!inside) Stand();
}

void Horse::ResetVehicle() {
    CarController::ResetVehicle();
    Stand();
}

void Horse::Stand() {
    _currentSpeed = 0;
    if (!RB) return;
    RB->SetFrozenAxes(RB->FrozenAxes() & ~Freeze::RotationY);
    RB->SetVelocity(DeckVelocity());
    RB->SetAngularVelocity({});
}

void Horse::Update() {
    CarController::Update();
    const float speed = std::abs(SeenSpeed(_currentSpeed));
    if (_gallopingSFX) galloping.Follow(*_gallopingSFX, speed, _maxSpeed, playerIn);
    if (!_animator) return;
    const bool moves = playerIn && speed > 0.05f;
    _animator->SetBool("Move", moves);
    _animator->SetFloat("Speed", moves ? Math::Clamp01(speed / _maxSpeed) : 0);
}

}  // namespace game
