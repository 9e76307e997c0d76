#pragma once

#include <cmath>
#include <memory>
#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace engine {

namespace detail {
class Tie;
struct TieSettings;
}  // namespace detail

// Ties the body on its object to another body, or to its place in the world. All values can be changed while it holds.
// A new value counts from the next physics step on, or a few steps later while both bodies sleep. Angles are measured
// from how both bodies stood to each other when the joint was made or connected.
class Joint : public Component {
public:
    Joint();
    Joint(const Joint& original);
    ~Joint() override;

    Vector3 anchor;                   // in the object's own coordinates
    Vector3 axis = Vector3::Right;    // in the object's own directions
    bool autoConnectedAnchor = true;  // whether `connectedAnchor` is worked out from `anchor`
    Vector3 connectedAnchor;          // in the connected body's own coordinates, or in the world
    float breakForce = INFINITY;      // newtons
    float breakTorque = INFINITY;     // newton metres
    bool partnersCollide = false;

    Body* ConnectedBody() const { return connectedBody.Get(); }
    void Connect(Body* other);  // null: to the world
    // Where the joint holds its object, seen from the partner: where it was when they were connected. A load may have
    // bent the joint since.
    Pose Rest() const;
    void SetRest(const Pose& pose);

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void Describe(detail::TieSettings& settings) const = 0;
    virtual Vector3 SecondaryAxis() const { return Vector3::Up; }
    const detail::Tie* GetTie() const;  // null while it does not hold

private:
    friend class PhysicsWorld;
    struct Native;

    void TakeRest();
    void Prepare();  // before each step
    void LetGo();    // removes the tie between the bodies until the next step
    void Forget(const btRigidBody& removed);
    static void BreakOverloaded(const std::vector<Joint*>& joints);

    Ref<Body> connectedBody;
    bool toWorld = true;
    bool hasRest = false;
    Pose rest;  // pose of the object, seen from the partner, when they were connected
    // Scale of the partner at that time: the joint keeps its place on a partner that grows.
    Vector3 restScale = Vector3::One;
    detail::NotCopied<std::unique_ptr<Native>> native;
};

// Pulls a joint towards a rest position.
struct JointSpring {
    float spring = 0;
    float damper = 0;
    float targetPosition = 0;  // degrees
};

}  // namespace engine
