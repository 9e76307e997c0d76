#pragma once

#include <vector>

#include "catalogue/IActorBody.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/Body.h"

namespace game::TessiqCOnline::Flomerant::Scripts::Charachter {
class QelRagdoll;
}

namespace game::TarnwickOnline {

// The body of a simpler fighter: it falls, floats, is carried off by balloons, and gets back on its feet.
class InteractableGravyObject : public Component, public IActorBody, public ILevitationSyringeTarget {
public:
    // --- Designer's values ---
    bool _kinematicFromStart = false;       // the object is kinematic whenever nothing holds it
    bool setRbKinematicOnCollision = true;  // the object is kinematic once it has landed
    bool setVelocityZero = true;            // the object stops where it lands
    Ref<Transform> rootBone;
    Ref<TessiqCOnline::Flomerant::Scripts::Charachter::QelRagdoll> qelRagdoll;

    // --- State ---
    bool holded = false;  // held by a gun, a portal or balloons
    bool block = false;   // cannot be grabbed
    bool IsLevitating = false;
    Ref<Body> rb;
    Ref<NavAgent> agent;
    std::vector<Ref<Balloon>> ConnectedBallons;

    bool HasRagdoll() const { return bool(qelRagdoll); }
    bool IsRagdolled() const;
    bool IsOnItsFeet() const { return !holded && !IsRagdolled() && !(rb && !rb->IsKinematic()); }

    Body* Grab();  // returns null if the object is blocked
    void ActivatRagdoll() override;
    void GettingUp();
    // Each device of a room simulates a ragdoll's fall by itself. The others then pull it to the place where its hips
    // lie on the controller's device.
    Vector3 LyingAt() const;  // place of the hips; zero while the fighter stands
    void SetLyingAt(Vector3 place) { liesAtOwner = place; }
    void TeleportTo(const Transform& target, Vector3 direction) override;
    void ApplyLevitation(Vector3 direction) override;  // on all devices of a room
    void SetLevitation(bool on);
    void SetGravity(bool on);

    bool TakesBalloons() const override;
    void ConnectBalloon(Balloon& balloon) override;
    void DisconectBallon(Balloon& balloon) override;
    bool BalloonsActive() const override { return int(ConnectedBallons.size()) >= _balloonsToUpCount; }

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnCollisionStay(const Collision& collision) override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    Routine Teleport(Vector3 place);
    Routine Settle();
    void StandFirm();
    void FollowHips();

    Vector3 liesAtOwner;
    bool lay = false;  // whether the character lay in the previous frame
    int _balloonsToUpCount = 4;
    bool waitKinematic = false;  // the object has landed, and is rolling to a stop
};

// On the root bone: makes an actor get up once he has lain still for 2 s.
class RootBoneRagdoll : public Component {
public:
    void PhysicsStep() override;

private:
    float t = 0;  // seconds
};

}  // namespace game::TarnwickOnline
