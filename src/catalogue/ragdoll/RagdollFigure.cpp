/*
 * Holds the physics and the blending behind a fall. FindParts and FindBones fill the lists that
 * the rest works on; SetPartsDynamic releases the limbs and eases their joints from the animated
 * pose into their limits. To get up, BeginGetUp moves the object to the figure without moving the
 * visible body, stores the pose and starts an animation. LateUpdate then blends from that pose
 * into the animation and ends in the Animated state.
 */
#include "catalogue/ragdoll/RagdollFigure.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/IVehicle.h"

namespace game::Tessiq::Flomerant::Scripts::Charachter {

namespace {

// Opens the limits of a joint, and lets Close close them bit by bit. The destructor restores the joint, as a character
// that is switched off in the middle of a fall would otherwise keep limbs without limits.
class LooseJoint {
public:
    LooseJoint(CharacterJoint& joint, Vector3 anchor)
        : joint(joint),
          anchor(anchor),
          highTwist(joint.highTwistLimit),
          lowTwist(joint.lowTwistLimit),
          swing1(joint.swing1Limit),
          swing2(joint.swing2Limit) {
        const engine::Transform& partner = joint.ConnectedBody()->transform;
        // The place where the limb is now, as seen from its partner. Starting the anchor there
        // means that the joint doesn't pull at first.
        start = partner.InverseTransformPoint(joint.transform.Position());
        joint.autoConnectedAnchor = false;
    }
    LooseJoint(const LooseJoint&) = delete;
    ~LooseJoint() {
        // The joint may have been destroyed while the coroutine was waiting.
        if (!joint) return;
        joint->connectedAnchor = anchor;
        joint->autoConnectedAnchor = true;
        joint->highTwistLimit = highTwist;
        joint->lowTwistLimit = lowTwist;
        joint->swing1Limit = swing1;
        joint->swing2Limit = swing2;
    }

    // `part`: 0 is open, 1 is closed.
    void Close(float part) {
        // Halfway, a high twist limit of 75 stands at 126 and a low one of -25 at -101.
        constexpr float open = 177;  // degrees
        joint->connectedAnchor = Vector3::Lerp(start, anchor, part);
        joint->highTwistLimit = Math::Lerp(open, highTwist, part);
        joint->lowTwistLimit = Math::Lerp(-open, lowTwist, part);
        joint->swing1Limit = Math::Lerp(open, swing1, part);
        joint->swing2Limit = Math::Lerp(open, swing2, part);
    }

private:
    Ref<CharacterJoint> joint;
    Vector3 anchor, start;
    float highTwist, lowTwist, swing1, swing2;
};

}  // namespace

engine::Transform* RagdollFigure::Bone(HumanBone bone) const { return _anim ? _anim->GetBone(bone) : nullptr; }

// Appends to the list, so a second call would enter each limb twice. The anchor is stored here,
// before a fall can change it.
void RagdollFigure::FindParts() {
    for (Body* body : GetComponentsInChildren<Body>()) {
        if (&body->gameObject == &gameObject || body->GetComponent<IVehicle>()) continue;  // a saddle is no limb
        auto* joint = body->GetComponent<CharacterJoint>();
        _rigids.push_back({body, joint, joint ? joint->connectedAnchor : Vector3::Zero});
    }
}

void RagdollFigure::FindBones() {
    for (engine::Transform* bone : GetComponentsInChildren<engine::Transform>())
        if (bone != &transform) _transforms.push_back({bone, {}, {}});
}

void RagdollFigure::SetPartsDynamic(bool on) {
    for (const RigidComponent& part : _rigids) {
        if (!part.RigidBody) continue;
        part.RigidBody->SetKinematic(!on);
        if (on) StartRoutine(FixTransformAndEnableJoint(part));
    }
}

// Takes the part by value, because the coroutine outlives the loop that starts it and a reference
// into _rigids could dangle.
Routine RagdollFigure::FixTransformAndEnableJoint(RigidComponent part) {
    const Ref<CharacterJoint> joint = part.Joint;
    // LooseJoint turns autoConnectedAnchor off while it works, so this also rejects a second
    // release during the easing. Otherwise the half-open limits would be saved as the joint's own.
    if (!joint || !joint->autoConnectedAnchor || !joint->ConnectedBody()) co_return;
    constexpr float easingTime = 0.3f;  // seconds
    LooseJoint loose(*joint, part.ConnectedAnchorDefault);
    for (float t = 0; joint; t += Time().Delta() / easingTime) {
        loose.Close(Math::Clamp01(t));
        co_await NextFrame();
        // Tested after the wait and before t grows, so the fully closed limits are set for a frame
        // before the loop ends.
        if (t >= 1) break;
    }
    co_await NextPhysicsStep();
}

bool RagdollFigure::Raycast(const Ray& ray, RaycastHit& hit, float distance) {
    for (const RaycastHit& each : Physics().RaycastAll(ray, distance)) {
        // Accepts only what hangs under the same root, apart from this object itself, so the hit
        // is on a limb or something attached to the figure.
        if (&each.collider->gameObject == &gameObject || &each.collider->transform.Root() != &transform.Root())
            continue;
        hit = each;
        return true;
    }
    hit = {};
    return false;
}

// Each call changes the horizontal velocity by 0.05 times `move`, whatever the mass of the limb.
void RagdollFigure::AddExtraMove(Vector3 move) {
    if (!IsRagdolled()) return;
    for (const RigidComponent& part : _rigids)
        if (part.RigidBody) part.RigidBody->AddForce(move.WithY(0) * (AirSpeed / 100), ForceMode::VelocityChange);
}

// All limbs get the same velocity, so the figure flies on as a whole and its joints aren't
// strained.
void RagdollFigure::ApplyVelocity(Vector3 velocity) {
    for (const RigidComponent& part : _rigids)
        if (part.RigidBody) part.RigidBody->SetVelocity(velocity);
}

bool RagdollFigure::CheckIfLieOnBack() const {
    const engine::Transform* leftLeg = Bone(HumanBone::LeftUpperLeg);
    const engine::Transform* rightLeg = Bone(HumanBone::RightUpperLeg);
    if (!leftLeg || !rightLeg || !_hipsTransform) return true;
    const Vector3 hips = _hipsTransform->Position();
    const Vector3 left = (leftLeg->Position() - hips).WithY(0), right = (rightLeg->Position() - hips).WithY(0);
    // Turns the view so that the left leg points along +X; the side to which the right leg then
    // deviates decides. With left (1, 0, 0) and right (-1, 0, -0.2), z is -0.2: on the back.
    return (Quaternion::FromToRotation(left, Vector3::Right) * right).z < 0;
}

Vector3 RagdollFigure::GetRagdollDirection() const {
    const engine::Transform* head = Bone(HumanBone::Head);
    if (!head || !_hipsTransform) return transform.Forward();
    // Points from head to hips. Someone on the back rises facing the feet, someone on the belly
    // facing the head, hence the sign below.
    const Vector3 direction = (_hipsTransform->Position() - head->Position()).WithY(0).Normalized();
    return CheckIfLieOnBack() ? direction : -direction;
}

// Returns the height of the floor relative to this object, negative if it is lower. With the
// object at 3 and the highest hit at 1 it is -2. Without a floor `currentY` comes back, which puts
// the object level with the hips. Needs the hips to be set.
float RagdollFigure::GetDistanceToFloor(float currentY) const {
    float floor = -INFINITY;
    for (const RaycastHit& hit :
         Physics().RaycastAll({_hipsTransform->Position(), Vector3::Down}, INFINITY, QueryLayers, Triggers::Ignore))
        if (!hit.collider->transform.IsChildOf(transform)) floor = std::max(floor, hit.point.y);
    return std::isfinite(floor) ? floor - transform.Position().y : currentY;
}

// Moves and turns the hips against the object, so they stay where they are in the world. The
// direction is read first, as it depends on the bones. The turn leaves the hips in place because
// the object is by then straight below or above them.
void RagdollFigure::MoveNodeWithoutChildren(Vector3 shift) {
    const Vector3 direction = GetRagdollDirection();
    _hipsTransform->SetPosition(_hipsTransform->Position() - shift);
    transform.SetPosition(transform.Position() + shift);
    const Vector3 forward = transform.Forward();
    transform.SetRotation(Quaternion::FromToRotation(forward, direction) * transform.Rotation());
    _hipsTransform->SetRotation(Quaternion::FromToRotation(direction, forward) * _hipsTransform->Rotation());
}

void RagdollFigure::BeginGetUp() {
    _ragdollingEndTime = Time().Now();
    _lying = 1;
    if (_anim) _anim->SetEnabled(true);
    _state = RagdollState::BlendToAnim;
    _storedHipsPositionPrivAnim = _storedHipsPositionPrivBlend = Vector3::Zero;
    if (!_hipsTransform) return;
    const bool onBack = CheckIfLieOnBack();
    _storedHipsPosition = _hipsTransform->Position();
    const Vector3 shift = _storedHipsPosition - transform.Position();
    MoveNodeWithoutChildren(shift.WithY(GetDistanceToFloor(shift.y)));
    // Must follow the move above, which changes the local pose of the hips.
    for (TransformComponent& bone : _transforms) {
        if (!bone.Transform) continue;
        bone.PrivRotation = bone.Transform->LocalRotation();
        bone.PrivPosition = bone.Transform->LocalPosition();
    }
    if (_anim) _anim->Play(onBack ? _animationGetUpFromBack : _animationGetUpFromBelly, 0, 0);
}

void RagdollFigure::LateUpdate() {
    if (_state != RagdollState::BlendToAnim) return;
    // Falls from 1 to 0 in 0.5 seconds. If it goes from 0.8 to 0.6, `way` below is 0.25, a quarter
    // of what is left; at 0 it is 1, and the bones match the animation.
    const float blend = 1 - Math::Clamp01(float(Time().Now() - _ragdollingEndTime) / RagdollToMecanimBlendTime);
    if (_hipsTransform) {
        // A position equal to the one written here last means that the animator hasn't moved the
        // hips since. The last animated position is then kept, so a blended one isn't blended
        // again.
        if (_hipsTransform->Position() != _storedHipsPositionPrivBlend)
            _storedHipsPositionPrivAnim = _hipsTransform->Position();  // the animator has moved the hips
        _storedHipsPositionPrivBlend = Vector3::Lerp(_storedHipsPositionPrivAnim, _storedHipsPosition, blend);
        _hipsTransform->SetPosition(_storedHipsPositionPrivBlend);
    }
    // Each bone goes on from where it was seen last. A blend from where it lay would jump to the other way round as
    // soon as the animation has turned the bone by more than half a turn from there.
    const float way = 1 - blend / std::exchange(_lying, blend);
    for (TransformComponent& bone : _transforms) {
        if (!bone.Transform) continue;
        if (bone.PrivRotation != bone.Transform->LocalRotation()) {
            bone.PrivRotation = Quaternion::Slerp(bone.PrivRotation, bone.Transform->LocalRotation(), way);
            bone.Transform->SetLocalRotation(bone.PrivRotation);
        }
        if (bone.PrivPosition != bone.Transform->LocalPosition()) {
            bone.PrivPosition = Vector3::Slerp(bone.PrivPosition, bone.Transform->LocalPosition(), way);
            bone.Transform->SetLocalPosition(bone.PrivPosition);
        }
    }
    // The clamp makes `blend` exactly 0 at the end. Leaving the state then also keeps the next
    // frame from dividing by a _lying of 0.
    if (blend > 0) return;
    _state = RagdollState::Animated;
    BlendEnded();
}

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter
