#include "weapons/StiffTie.h"

#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/base/World.h"

namespace game {

// Returns the body that holds an end now. Characters are held by their upright body, and by a limb while they are limp.
// Returns null while they get up: the turn onto their feet would fling the other thing away, or leave them in the air.
static Body* HolderOf(Body& tied) {
    const auto* thing = tied.GetComponentInParent<InteractableGravyObject>(true);
    if (thing && thing->IsGettingUp()) return nullptr;
    if (!thing || !thing->HasRagdoll() || !thing->GORigidbody) return &tied;
    Body& upright = *thing->GORigidbody;
    if (!thing->qelRagdoll->IsRagdolled()) return &upright;
    if (&tied != &upright || !thing->qelRagdoll->root) return &tied;
    upright.SetKinematic(true);  // the upright body would fall through the ground
    return thing->qelRagdoll->root.Get();
}

static bool Joins(const FixedJoint& joint, const Body* first, const Body* second) {
    return joint.GetComponent<Body>() == first && joint.ConnectedBody() == second;
}

FixedJoint* StiffTie::DirectJoint() const {
    return joint && Joins(*joint, firstRb.Get(), secondRb.Get()) ? joint.Get() : nullptr;
}

void StiffTie::JoinAnew(const Transform& moved) {
    for (const StiffTie* tie : FindComponents<StiffTie>())
        for (const Ref<Body>& end : {tie->firstRb, tie->secondRb})
            if (end && end->transform.IsChildOf(moved) && tie->secondRb && tie->joint) DestroyNow(*tie->joint);
}

void StiffTie::PhysicsStep() {
    if (!firstRb || !secondRb) return;
    Body *first = HolderOf(*firstRb), *second = HolderOf(*secondRb);
    if (joint && Joins(*joint, first, second)) return;
    if (joint) DestroyNow(*joint);
    if (!first || !second) return;
    joint = first->gameObject.AddComponent<FixedJoint>([&](FixedJoint& made) {
        // A light body, such as a limb, is held firmly only if the joint is where the body is.
        if (second->Mass() < first->Mass()) made.anchor = first->transform.InverseTransformPoint(second->Position());
        made.Connect(second);
    });
}

}  // namespace game
