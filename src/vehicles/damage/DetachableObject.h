#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/HingeJoint.h"

namespace game::Trundor {

class DamageableObject;
class VehicleController;
class VehicleDamageController;

// How a loose part hangs on its vehicle, in the part's own coordinates.
struct PartJoint {
    Vector3 hingeAnchor, hingeAxis = Vector3::Up;
    bool useLimits = false;
    float minLimit = 0, maxLimit = 0;  // degrees
    float bounciness = 0;
    bool useSpring = false;
    float springTargetPosition = 0, springForce = 0, springDamper = 0;
};

// A door, a hood or a bumper. Hits make it hang loose on a hinge, and in the end it falls off.
class DetachableObject : public Component {
public:
    float Mass = 0.1f, Drag = 0, AngularDrag = 0.05f;  // of the part once it hangs loose
    float LooseForce = 1;           // strength of a blow that makes it hang loose; 0: it is loose from the start
    float BreakForce = 25;          // newtons that break the hinge
    std::vector<PartJoint> Joints;  // a loose part hangs on one of these, chosen at random
    std::vector<Vector3> DamageCheckPoints{{}};  // points that feel blows, in the part's own coordinates
    bool UseLoseHealth = true;                   // blows add up
    bool SetNewLayerAfterDetach = false;
    int LayerAfterDetach = 0;

    bool IsLoose = false, IsDetached = false;

    void SetAsLoose();
    void SetDamageForce(float force);

    void Wake() override;
    void Update() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnJointBreak(float force) override;

private:
    void Hang(const PartJoint& preset);
    Vector3 AnchorInParent() const;

    std::vector<Ref<DamageableObject>> DestroyableChilds;
    std::vector<Ref<Collider>> Colliders;
    Ref<Body> ParentBody;
    Ref<game::Trundor::VehicleDamageController> VehicleDamageController;
    Ref<VehicleController> Vehicle;
    Ref<HingeJoint> Hinge;
    Vector3 InitialPos, OnStartJointPos;
    float LooseHealth = 0;
    bool ChildsIsDestroyed = false;
};

}  // namespace game::Trundor
