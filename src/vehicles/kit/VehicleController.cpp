#include "vehicles/kit/VehicleController.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "vehicles/kit/Settings.h"
#include "vehicles/kit/Wheel.h"
#include "world/WayOut.h"

namespace game::Trundor {

void VehicleController::Wake() {
    RB = Ref<Body>(GetComponent<Body>());
    if (BaseViews.empty())
        if (auto* view = GetComponentInChildren<Renderer>()) BaseViews = {Ref<Renderer>(view)};
    if (COM && RB) RB->SetCenterOfMass(COM->LocalPosition());
    UpdateSize();
}

void VehicleController::PhysicsStep() {
    if (!RB || !IsSimulatedHere()) return;
    const Vector3 velocity = RB->Velocity();
    CurrentSpeed = velocity.Length();
    // A standing vehicle trembles on its springs in all directions, and the driver's view would sway with it.
    VelocityAngle = VehicleDirection() == 0
                        ? 0
                        : Vector3::SignedAngle(transform.Forward().WithY(0), velocity.WithY(0), Vector3::Up);
}

void VehicleController::UpdateSize() {
    if (_useCustomSize) {
        Size = _customSize;
        Bounds = _customBounds;
        return;
    }
    const auto looks = GetComponentsInChildren<MeshRenderer>();
    if (looks.empty()) return;
    // Measured unturned, so that the size doesn't depend on the direction in which the vehicle stands.
    const Quaternion rotation = transform.Rotation();
    transform.SetRotation(Quaternion::Identity);
    Bounds = looks.front()->GetBounds();
    for (const MeshRenderer* part : looks) Bounds.Encapsulate(part->GetBounds());
    Bounds.center = transform.InverseTransformPoint(Bounds.center);
    transform.SetRotation(rotation);
    Size = std::max({Bounds.Size().x, Bounds.Size().y, Bounds.Size().z});
}

bool VehicleController::VehicleIsVisible() {
    const double now = Time().Now();
    if (now - lastCheckVisibleTime > 0.5) {
        lastCheckVisibleTime = now;
        visible = std::ranges::any_of(BaseViews, [](const auto& view) { return view && view->IsVisible(); });
    }
    return visible;
}

bool VehicleController::VehicleIsGrounded() const {
    return std::ranges::any_of(Wheels, [](const auto& wheel) { return wheel && wheel->IsGrounded(); });
}

bool VehicleController::Skids(const Wheel& wheel) const { return wheel.HasForwardSlip() || wheel.HasSideSlip(); }

float VehicleController::SpeedInHour() const {
    return CurrentSpeed * (B::GameSettings().EnumMeasurementSystem == MeasurementSystem::KM ? 3.6f : 2.2369363f);
}

int VehicleController::VehicleDirection() const {
    if (CurrentSpeed < 1) return 0;
    return std::abs(VelocityAngle) < 90 ? 1 : -1;
}

// Turns the vehicle upright about its middle and lifts it: out of what it is stuck in, but neither into a ceiling nor
// into its load. On a moving train it keeps the speed of that.
void VehicleController::ResetVehicle() {
    if (RB) {
        const Ray below{transform.TransformPoint(Bounds.center), Vector3::Down};
        const RaycastHit floor = Physics().Raycast(below, Size, Layer::Mask(Layer::Default), Triggers::Ignore);
        RB->SetVelocity(floor.body ? floor.body->VelocityAt(floor.point) : Vector3());
        RB->SetAngularVelocity({});
    }
    const auto middle = [this] { return transform.TransformPoint(Bounds.center).y; };
    float height = middle();
    transform.SetRotation(Quaternion::AngleAxis(transform.EulerAngles().y, Vector3::Up));
    height -= middle();

    constexpr float highest = 2, step = 0.5f;  // metres
    const auto* thing = GetComponent<InteractableGravyObject>();
    const auto isFree = [&](float above) { return !thing || !LiesInSomething(*thing, Vector3::Up * above); };
    const auto next = [&] { return std::min(height + step, highest); };
    while (height < highest && !isFree(height)) height = next();
    // Keeps away from ceilings, as LiesInSomething doesn't notice thin ones at once.
    while (height < highest && isFree(next()) && isFree(next() + step / 2)) height = next();
    transform.SetPosition(transform.Position() + Vector3::Up * height);
    ResetVehicleAction();
}

// Lets the touched part of the vehicle pass through the copy of a friend who stands on it. Only the friend's own device
// moves him, so the copy would hold the vehicle like a post.
void VehicleController::OnCollisionEnter(const Collision& collision) {
    CollisionAction(*this, collision);
    const Collider& other = *collision.collider;
    const auto* legs = other.Layer() == Layer::Local ? other.GetComponentInParent<CharacterController>() : nullptr;
    if (!legs || !LetsFriendPass(legs->transform.Position())) return;
    for (Collider* limb : legs->GetComponentsInChildren<Collider>(true))
        Physics().IgnoreCollision(*collision.ownCollider, *limb);
}

bool VehicleController::LetsFriendPass(Vector3 feet) const {
    const auto below =
        Physics().RaycastAll({feet + Vector3::Up * 0.1f, Vector3::Down}, 3, QueryLayers, Triggers::Ignore);
    return std::ranges::any_of(below, [this](const RaycastHit& hit) { return hit.body == RB; });
}

// Things that ride along on the vehicle lie still on it, also in bends.
void VehicleController::OnCollisionStay(const Collision& collision) {
    if (collision.contacts.empty()) return;
    const Vector3 point = collision.contacts.front().point;
    const auto turning = [&](const Ref<Body>& body) {
        return body ? body->VelocityAt(point) - body->Velocity() : Vector3::Zero;
    };
    const Vector3 sliding = collision.relativeVelocity + turning(collision.body) - turning(collision.ownBody);
    constexpr float slowest = 1;  // metres a second
    if (sliding.Length() >= slowest) CollisionStayAction(*this, collision);
}

}  // namespace game::Trundor
