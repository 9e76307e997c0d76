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

// One part of the body.
struct RigidComponent {
    Ref<Body> RigidBody;
    Ref<CharacterJoint> Joint;       // absent on the first part
    Vector3 ConnectedAnchorDefault;  // of the joint, as it was made
};

// One bone, with its pose on the ground and the pose that was written last.
struct TransformComponent {
    Ref<engine::Transform> Transform;
    Quaternion PrivRotation, StoredRotation;
    Vector3 PrivPosition, StoredPosition;
};

// A figure that can be an animated character or a heap of limbs, and gets from one to the other without a jump. What
// both ragdoll controllers, offline and online, have in common.
class RagdollFigure : public Component, public IQelRagdoll {
public:
    std::string _animationGetUpFromBelly = "GetUp.GetUpFromBelly";
    std::string _animationGetUpFromBack = "GetUp.GetUpFromBack";
    Ref<Animator> _anim;
    Ref<IQelRagdollCharacter> _qelRagdollCharacter;
    Ref<engine::Transform> _hipsTransform;  // found when it is not set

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

    void FindParts();  // bodies below this object
    void FindBones();  // all below this object, which itself stays out of the blend
    void SetPartsDynamic(bool on);
    // Lets a joint that was just released come back within its limits instead of snapping there.
    Routine FixTransformAndEnableJoint(RigidComponent part);
    // Puts the object under the hips, turned as the figure lies, and starts the way back into the animation.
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
    Vector3 _storedHipsPosition, _storedHipsPositionPrivAnim, _storedHipsPositionPrivBlend;
};

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter
