#include "vehicles/damage/DetachableObject.h"

#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "online/session/Belongings.h"
#include "vehicles/damage/VehicleDamageController.h"
#include "vehicles/kit/VehicleController.h"

namespace game::Trundor {

void DetachableObject::Wake() {
    for (auto* part : GetComponentsInChildren<DamageableObject>()) DestroyableChilds.emplace_back(part);
    for (auto* solid : GetComponentsInChildren<Collider>(true)) Colliders.emplace_back(solid);
    const auto bodies = GetComponentsInParent<Body>(true);
    if (!bodies.empty()) ParentBody = Ref<Body>(bodies.back());
    VehicleDamageController =
        Ref<Trundor::VehicleDamageController>(GetComponentInParent<Trundor::VehicleDamageController>(true));
    if (VehicleDamageController)
        Vehicle = Ref<VehicleController>(VehicleDamageController->GetComponent<VehicleController>());
    InitialPos = transform.LocalPosition();
    LooseHealth = LooseForce;
    if (LooseForce == 0) SetAsLoose();
}

void DetachableObject::SetDamageForce(float force) {
    if (IsLoose || LooseForce <= 0) return;
    if (UseLoseHealth) LooseHealth -= force;
    if (UseLoseHealth ? LooseHealth <= 0 : force >= LooseForce) SetAsLoose();
}

void DetachableObject::SetAsLoose() {
    if (std::exchange(IsLoose, true)) return;
    const Vector3 velocity = ParentBody ? ParentBody->VelocityAt(transform.Position()) : Vector3();
    auto& body = gameObject.AddComponent<Body>([this](Body& made) {
        made.SetMass(Mass);
        made.SetDrag(Drag);
        made.SetAngularDrag(AngularDrag);
    });
    for (const Ref<Collider>& solid : Colliders)
        if (solid) solid->SetEnabled(true);
    if (!ParentBody) {
        transform.SetParent(nullptr);
        return;
    }
    body.SetInterpolated(ParentBody->IsInterpolated());
    ParentBody->SetMass(std::max(ParentBody->Mass() - Mass, Mass));
    body.SetVelocity(velocity);
    body.SetAngularVelocity(ParentBody->AngularVelocity());
    if (!Joints.empty()) Hang(Random().Pick(Joints));
}

void DetachableObject::Hang(const PartJoint& preset) {
    auto& hinge = gameObject.AddComponent<HingeJoint>();
    hinge.autoConnectedAnchor = false;
    hinge.anchor = preset.hingeAnchor;
    hinge.axis = preset.hingeAxis;
    hinge.connectedAnchor = InitialPos + preset.hingeAnchor;
    hinge.useLimits = preset.useLimits;
    hinge.limits = {preset.minLimit, preset.maxLimit, preset.bounciness};
    hinge.useSpring = preset.useSpring;
    hinge.spring = {preset.springForce, preset.springDamper, preset.springTargetPosition};
    hinge.breakForce = BreakForce;
    hinge.Connect(ParentBody.Get());
    Hinge = hinge;
    OnStartJointPos = AnchorInParent();
}

Vector3 DetachableObject::AnchorInParent() const {
    const Vector3 anchor = transform.TransformPoint(Hinge->anchor);
    return transform.Parent() ? transform.Parent()->InverseTransformPoint(anchor) : anchor;
}

void DetachableObject::Update() {
    if (!IsLoose || IsDetached) return;
    if (!std::exchange(ChildsIsDestroyed, true))
        for (const Ref<DamageableObject>& part : DestroyableChilds)
            if (part) part->Kill();
    const bool torn = Hinge && transform.Parent() && (AnchorInParent() - OnStartJointPos).SqrLength() > 0.25f;
    if (!Hinge || torn) OnJointBreak(0);
}

void DetachableObject::OnJointBreak(float) {
    if (std::exchange(IsDetached, true)) return;
    SetEnabled(false);
    if (Hinge) Destroy(Hinge.Get());
    if (SetNewLayerAfterDetach) gameObject.SetLayer(LayerAfterDetach);
    const Ref<Transform> vehicle(transform.Parent());
    transform.SetParent(nullptr);
    if (vehicle) Wreckage::Leave(gameObject, vehicle->gameObject);
}

void DetachableObject::OnCollisionEnter(const Collision& collision) {
    if (!IsLoose || IsDetached) return;
    if (VehicleDamageController) VehicleDamageController->TakeCollision(collision, false);
    if (Vehicle) Vehicle->OnCollisionEnter(collision);
}

}  // namespace game::Trundor
