#include "catalogue/ragdoll/RagdollParts.h"

#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/SphereCollider.h"

namespace game {

namespace {

// A limb of the ragdoll. Sizes are in metres and kilograms, for a person 1.9 m tall.
struct Limb {
    HumanBone bone, partner;  // the bone that it is joined to; for the hips, the hips themselves
    float mass;
    Vector3 center;
    Vector3 size;  // a box; with z = 0 a capsule of radius x and height y; with y = 0 as well a ball of radius x
    float lowTwist = 0, highTwist = 0, swing = 0;  // degrees
};

using enum HumanBone;

// In the order of their indexes in the figure, by which QelRagdoll::PushInChest finds them. The indexes follow from the
// order of the bones in the tree, see AddRagdollParts.
const Limb limbs[] = {
    {Hips, Hips, 13, {0, 0.02f, 0}, {0.30f, 0.22f, 0.22f}},
    {LeftUpperLeg, Hips, 7, {0, -0.16f, 0}, {0.085f, 0.36f, 0}, -25, 75, 30},
    {LeftLowerLeg, LeftUpperLeg, 5, {0, -0.17f, 0.01f}, {0.075f, 0.40f, 0}, -90, 2, 4},
    {RightUpperLeg, Hips, 7, {0, -0.16f, 0}, {0.085f, 0.36f, 0}, -25, 75, 30},
    {RightLowerLeg, RightUpperLeg, 5, {0, -0.17f, 0.01f}, {0.075f, 0.40f, 0}, -90, 2, 4},
    {Chest, Hips, 12, {0, 0.08f, 0}, {0.38f, 0.40f, 0.24f}, -25, 30, 15},
    {LeftUpperArm, Chest, 3, {0, -0.12f, 0}, {0.06f, 0.30f, 0}, -70, 60, 70},
    {LeftLowerArm, LeftUpperArm, 2.5f, {0, -0.13f, 0}, {0.055f, 0.32f, 0}, -2, 110, 6},
    {Head, Chest, 5, {0, 0.22f, 0}, {0.2f, 0, 0}, -35, 30, 25},
    {RightUpperArm, Chest, 3, {0, -0.12f, 0}, {0.06f, 0.30f, 0}, -70, 60, 70},
    {RightLowerArm, RightUpperArm, 2.5f, {0, -0.13f, 0}, {0.055f, 0.32f, 0}, -2, 110, 6},
};

Transform* Bone(GameObject& root, HumanBone bone) { return root.GetTransform().FindChildByName(Info(bone).name); }

// The friction of clothes and skin, so that a thrown body does not slide on for long.
PhysicsMaterialRef Rough() {
    auto rough = std::make_shared<PhysicsMaterial>();
    rough->dynamicFriction = rough->staticFriction = 1;
    rough->frictionCombine = PhysicsMaterial::Combine::Maximum;
    return rough;
}

void AddShape(GameObject& bone, const Limb& limb, float scale) {
    if (limb.size.z > 0) {
        auto& box = bone.AddComponent<BoxCollider>();
        box.SetCenter(limb.center * scale);
        box.SetSize(limb.size * scale);
    } else if (limb.size.y > 0) {
        auto& capsule = bone.AddComponent<CapsuleCollider>();
        capsule.SetCenter(limb.center * scale);
        capsule.SetRadius(limb.size.x * scale);
        capsule.SetHeight(limb.size.y * scale);
    } else {
        auto& ball = bone.AddComponent<SphereCollider>();
        ball.SetCenter(limb.center * scale);
        ball.SetRadius(limb.size.x * scale);
    }
}

void AddLimb(GameObject& root, const Limb& limb, float scale) {
    Transform* bone = Bone(root, limb.bone);
    if (!bone) return;
    GameObject& object = bone->gameObject;
    object.SetLayer(Layer::Ragdoll);
    auto& body = object.AddComponent<Body>();
    body.SetMass(limb.mass * scale * scale);
    body.SetKinematic(true);
    body.SetDrag(0.05f);
    body.SetInterpolated(true);
    body.SetAngularDrag(0.6f);
    body.SetMaxAngularSpeed(40);  // radians a second; a lower limit would tear fast limbs out of their joints
    AddShape(object, limb, scale);
    object.GetComponent<Collider>()->SetMaterial(Rough());
    if (limb.bone == limb.partner) return;
    Transform* partner = Bone(root, limb.partner);
    if (!partner) return;
    auto& joint = object.AddComponent<CharacterJoint>();
    joint.Connect(partner->GetComponent<Body>());
    joint.axis = Vector3::Right;
    joint.swingAxis = Vector3::Forward;
    joint.lowTwistLimit = limb.lowTwist;
    joint.highTwistLimit = limb.highTwist;
    joint.swing1Limit = joint.swing2Limit = limb.swing;
    joint.projection = true;
}

}  // namespace

Transform* AddRagdollParts(GameObject& person, float height) {
    Transform* hips = Bone(person, Hips);
    if (!hips) return nullptr;
    // The parts are found in the order of the bones below the hips: legs, chest, then the arms round the head.
    for (const HumanBone first : {RightUpperLeg, LeftUpperLeg, LeftUpperArm})
        if (Transform* bone = Bone(person, first)) bone->SetAsFirstSibling();
    for (const Limb& limb : limbs) AddLimb(person, limb, height / 1.9f);
    return hips;
}

}  // namespace game
