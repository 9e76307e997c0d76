#include "vehicles/TornadoController.h"

#include <algorithm>
#include <utility>

#include "core/Authority.h"
#include "core/Ground.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/UserInputManager.h"
#include "vehicles/IVehicle.h"
#include "vehicles/tornado/TornadoActivator.h"

namespace game {

void TornadoController::Wake() {
    rb = Ref<Body>(GetComponent<Body>());
    activator = Ref<TornadoActivator>(GetComponent<TornadoActivator>());
}

// A parked tornado does not fall, so it is put onto the ground at once.
void TornadoController::Start() {
    if (_controlledByPlayer) return;
    const RaycastHit ground = FindGround({transform.Position() + Vector3::Up, Vector3::Down}, 4, &transform);
    if (ground) transform.SetPosition(ground.point);
}

// Lets a driven tornado glide over the ground. A parked one has friction: in a room, or once the gravity gun has held
// it, it would slide down hills.
static PhysicsMaterialRef SurfaceOf(bool driven) {
    if (!driven) return nullptr;
    PhysicsMaterial ice;
    ice.dynamicFriction = ice.staticFriction = 0;
    ice.frictionCombine = PhysicsMaterial::Combine::Minimum;
    return std::make_shared<PhysicsMaterial>(ice);
}

void TornadoController::SetControlledByPlayer(bool on) {
    _controlledByPlayer = on;
    SetKinematic(!on);
    if (auto* trunk = GetComponent<Collider>()) trunk->SetMaterial(SurfaceOf(on));
    if (!on && activator) activator->Deactivate();
}

void TornadoController::SetKinematic(bool on) {
    if (rb) rb->SetKinematic(on);
}

bool TornadoController::IsGrounded() const {
    const Vector3 from = transform.Position() + Vector3::Up, down = Vector3::Down * _heightGroundCheck;
    for (const Vector3 side : {Vector3(), Vector3::Forward, Vector3::Right, Vector3::Back, Vector3::Left}) {
        const Vector3 way = down + side * _widthGroundCheck;
        if (FindGround({from, way.Normalized()}, way.Length(), &transform)) return true;
    }
    return false;
}

void TornadoController::SetDrag(bool grounded) { rb->SetDrag(grounded ? 10000 : 0); }

// Keeps the tornado from rising and from falling too fast.
void TornadoController::LimitFall() {
    const Vector3 velocity = rb->Velocity();
    rb->SetVelocity(velocity.WithY(std::clamp(velocity.y, Physics().Gravity().y, 0.0f)));
}

void TornadoController::MoveInDirection(Vector3 direction) {
    if (!rb) return;
    if (IsGrounded()) rb->SetVelocity(direction * _moveSpeed);
    LimitFall();
}

// Makes the tornado of another player blow on this device too, from the driver's first move until he gets out. It
// carries the things that this device controls.
void TornadoController::BlowForOthers() {
    if (!activator || !IsShared(gameObject)) return;
    constexpr float standing = 0.01f;  // metres
    const bool moves = Vector3::Distance(std::exchange(seenAt, transform.Position()), transform.Position()) > standing;
    const auto* eye = GetComponentInChildren<IVehicle>(true);
    const bool driven = eye && eye->playerIn;
    if (driven && moves && !activator->Activated) activator->Activate();
    if (!driven && activator->Activated) activator->Deactivate();
}

void TornadoController::PhysicsStep() {
    if (!_controlledByPlayer) return BlowForOthers();
    if (!rb) return;
    const bool grounded = IsGrounded();
    const UserInputManager* input = UserInputManager::Instance();
    const Vector2 move = input ? Vector2::ClampLength(input->GetControlledMoveInput(), 1) : Vector2();
    if (move == Vector2::Zero) {
        SetDrag(grounded);
    } else {
        if (activator && !activator->Activated) activator->Activate();
        if (grounded) {
            rb->SetDrag(0);
            const Vector3 way(move.x, rb->Velocity().y, move.y);
            rb->SetVelocity(transform.Forward() +
                            (HorizontalCamera ? HorizontalCamera->TransformVector(way) : way) * _moveSpeed);
        }
    }
    LimitFall();
}

}  // namespace game
