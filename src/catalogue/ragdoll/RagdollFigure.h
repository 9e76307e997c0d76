#pragma once

#include <string>
#include <vector>

#include "catalogue/ragdoll/IQelRagdoll.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterJoint.h"

namespace game::Tessiq::Flomerant::Scripts::Charachter {

// A limb of the ragdoll.
struct RigidComponent {
    Ref<Body> RigidBody;
    Ref<CharacterJoint> Joint;       // null for the first part
    Vector3 ConnectedAnchorDefault;  // anchor that the joint had when it was made
};

// A bone, with the pose in which it was seen last.
struct TransformComponent {
    Ref<engine::Transform> Transform;
    Quaternion PrivRotation;
    Vector3 PrivPosition;
};

// The common part of both ragdolls, QelRagdoll and the one for rooms: a figure that can be an animated character or a
// ragdoll, and changes from one to the other smoothly.
class RagdollFigure : public Component, public IQelRagdoll {
public:
    std::string _animationGetUpFromBelly = "GetUp.GetUpFromBelly";
    std::string _animationGetUpFromBack = "GetUp.GetUpFromBack";
    Ref<Animator> _anim;
    Ref<IQelRagdollCharacter> _qelRagdollCharacter;
    Ref<engine::Transform> _hipsTransform;  // searched if not set

    RagdollState State() const { return _state; }

    bool Raycast(const Ray& ray, RaycastHit& hit, float distance) override;
    void AddExtraMove(Vector3 move) override;
    bool IsRagdolled() const override {
        return _state == RagdollState::WaitStablePosition || _state == RagdollState::Ragdolled;
    }
    void ApplyVelocity(Vector3 velocity);

    void LateUpdate() override;

protected:
    static constexpr float AirSpeed = 5;
    static constexpr float RagdollToMecanimBlendTime = 0.5f;  // seconds

    void FindParts();  // the bodies below this object
    void FindBones();  // all objects below this one
    void SetPartsDynamic(bool on);
    // Opens the limits of a joint that was just released and closes them bit by bit, instead of snapping the limb into
    // place.
    Routine FixTransformAndEnableJoint(RigidComponent part);
    // Moves the object under the hips, turns it in the direction in which the figure lies, and starts the blend into
    // the animation.
    void BeginGetUp();
    virtual void BlendEnded() {}
    virtual engine::Transform* Bone(HumanBone bone) const;
    float HipsSpeed() const { return _hipsTransformRigid ? _hipsTransformRigid->Velocity().Length() : 0; }
    bool FallsLong() const { return _qelRagdollCharacter && _qelRagdollCharacter->CharacterVelocity().y < -10; }

    RagdollState _state = RagdollState::Animated;
    std::vector<RigidComponent> _rigids;
    std::vector<TransformComponent> _transforms;
    Ref<Body> _hipsTransformRigid;

private:
    bool CheckIfLieOnBack() const;
    Vector3 GetRagdollDirection() const;
    float GetDistanceToFloor(float currentY) const;
    void MoveNodeWithoutChildren(Vector3 shift);

    double _ragdollingEndTime = 0;
    float _lying = 0;  // part of the pose on the ground that is still to be blended away; 0 to 1
    Vector3 _storedHipsPosition, _storedHipsPositionPrivAnim, _storedHipsPositionPrivBlend;
};

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter
