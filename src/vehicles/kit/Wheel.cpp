#include "vehicles/kit/Wheel.h"

#include <cmath>

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "online/session/Belongings.h"
#include "vehicles/kit/GroundDetection.h"
#include "vehicles/kit/VehicleController.h"

namespace game::Trundor {

void Wheel::Wake() {
    Vehicle = Ref<VehicleController>(GetComponentInParent<VehicleController>(true));
    if (!Vehicle) {
        Destroy(this);
        return;
    }
    WheelCollider = Ref<engine::Wheel>(GetComponent<engine::Wheel>());
    WheelCollider->SetSubsteps(40, 13, 8);
    LocalPositionOnAwake = transform.LocalPosition();
    InitDamageObject();
    if (WheelView)
        for (Transform* child : WheelView->Children()) ViewChilds.emplace_back(child);
    SetCurrentGroundConfig(GroundDetection::GetDefaultGroundConfig());
    Vehicle->ResetVehicleAction.Add(*this, &Wheel::ForgetSlip);
}

void Wheel::ForgetSlip() {
    CurrentForwardSlip = CurrentSidewaysSlip = SlipNormalized = 0;
    SetCurrentGroundConfig(GroundDetection::GetDefaultGroundConfig());
}

// How far a tyre is past its best grip: 0 at the best, 1 when it only slides.
static float PastGrip(const WheelFriction& friction, float slip) {
    return Math::InverseLerp(friction.extremumSlip, friction.asymptoteSlip, slip);
}

void Wheel::PhysicsStep() {
    float hot = 0;
    if (const WheelHit* hit = WheelCollider->GroundHit()) {
        Hit = *hit;
        HitPoint = hit->point;
        CurrentForwardSlip = (CurrentForwardSlip + std::abs(hit->forwardSlip)) / 2;
        CurrentSidewaysSlip = (CurrentSidewaysSlip + std::abs(hit->sidewaysSlip)) / 2;
        SlipNormalized = std::max(PastGrip(WheelCollider->forwardFriction, CurrentForwardSlip),
                                  PastGrip(WheelCollider->sidewaysFriction, CurrentSidewaysSlip));
        if (!Vehicle->IsSimulatedHere()) SlipNormalized = OwnersSlip;
        const auto* says = hit->collider ? GroundDetection::GetGroundEntity(hit->collider->gameObject) : nullptr;
        SetCurrentGroundConfig(says ? says->GetGroundConfig(HitPoint) : GroundDetection::GetDefaultGroundConfig());
        hot = HasForwardSlip() || HasSideSlip();
    } else {
        Hit = {};
        ForgetSlip();
    }
    WheelTemperature = Math::MoveTowards(WheelTemperature, hot, 0.1f * Time().Delta());
}

Wheel::Look Wheel::CurrentLook() const {
    const engine::Wheel& wheel = *WheelCollider;
    return {transform.Version(), WheelView ? WheelView->Version() : 0, wheel.Angle(), wheel.Compression(),
            wheel.steerAngle};
}

void Wheel::Update() {
    if (!Vehicle || !Vehicle->IsSimulatedHere() || !Vehicle->VehicleIsVisible()) return;
    if (shown == CurrentLook()) return;  // the vehicle is parked
    const Pose pose = WheelCollider->GetPose();
    Position = pose.position;
    Rotation = pose.rotation;
    if (WheelView) {
        if (UpdateWheelPosition) WheelView->SetPosition(Position);
        WheelView->SetRotation(Rotation);
    }
    if (BrakeSupport) {
        BrakeSupport->SetPosition(Position);
        BrakeSupport->SetLocalRotation(Quaternion::AngleAxis(WheelCollider->steerAngle, Vector3::Up));
    }
    shown = CurrentLook();
}

void Wheel::SetMotorTorque(float torque, bool forced) {
    if (DriveWheel || forced) WheelCollider->motorTorque = torque;
}
void Wheel::SetBrakeTorque(float pedal) { WheelCollider->brakeTorque = MaxBrakeTorque * pedal; }
void Wheel::SetHandBrake(bool on) { WheelCollider->brakeTorque = on && HandBrakeWheel ? MaxBrakeTorque : 0; }
void Wheel::SetSteerAngle(float degrees) {
    if (IsSteeringWheel()) WheelCollider->steerAngle = SteerPercent * degrees;
}

bool Wheel::IsSteeringWheel() const { return SteerPercent != 0; }
bool Wheel::IsGrounded() const { return !IsDead() && WheelCollider && WheelCollider->IsGrounded(); }
bool Wheel::HasForwardSlip() const { return CurrentForwardSlip > WheelCollider->forwardFriction.asymptoteSlip; }
bool Wheel::HasSideSlip() const { return CurrentSidewaysSlip > WheelCollider->sidewaysFriction.asymptoteSlip; }

void Wheel::SetCurrentGroundConfig(const GroundConfigRef& config) {
    if (!config || config == ground) return;
    ground = config;
    WheelCollider->forwardFriction.stiffness = WheelCollider->sidewaysFriction.stiffness = config->WheelStiffness;
}

void Wheel::SetDamage(float damage) {
    const float taken = GetClampedDamage(damage);
    MoveableDO::SetDamage(taken);
    for (const Ref<Transform>& part : ViewChilds)
        if (part) part->Rotate({0, MaxVisualDamageAngle * taken / InitHealth, 0});
}

void Wheel::DoDeath() {
    CurrentForwardSlip = CurrentSidewaysSlip = SlipNormalized = 0;
    Hit = {};
    SetEnabled(false);
    WheelCollider->SetEnabled(false);
    auto* looks = WheelView ? WheelView->GetComponentInChildren<MeshRenderer>() : nullptr;
    if (!UpdateWheelPosition || !looks) return;
    GameObject& fallen = WheelView->gameObject;
    fallen.GetTransform().SetParent(nullptr);
    fallen.SetLayerInTree(Layer::Garbage);
    looks->gameObject.AddComponent<MeshCollider>().SetMesh(looks->mesh);
    fallen.AddComponent<Body>().SetMass(WheelCollider->mass);
    Wreckage::Leave(fallen, Vehicle->gameObject);
}

}  // namespace game::Trundor
