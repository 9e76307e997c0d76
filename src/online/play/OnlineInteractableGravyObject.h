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
    bool _kinematicFromStart = false;       // stands firm whenever nobody has it
    bool setRbKinematicOnCollision = true;  // stands firm once it has landed
    bool setVelocityZero = true;            // stops where it lands
    Ref<Transform> rootBone;
    Ref<TessiqCOnline::Flomerant::Scripts::Charachter::QelRagdoll> qelRagdoll;

    // --- State ---
    bool holded = false;  // somebody or something has it: a gun, a portal, balloons
    bool block = false;   // nobody gets it
    bool IsLevitating = false;
    Ref<Body> rb;
    Ref<NavAgent> agent;
    std::vector<Ref<Balloon>> ConnectedBallons;

    bool HasRagdoll() const { return bool(qelRagdoll); }
    bool IsRagdolled() const;
    bool IsOnItsFeet() const { return !holded && !IsRagdolled() && !(rb && !rb->IsKinematic()); }

    Body* Grab();  // null when it is blocked
    void ActivatRagdoll() override;
    void GettingUp();
    // In a room each device lets him fall by itself; the others then draw him to where his hips lie on his owner's.
    Vector3 LyingAt() const;  // zero: he stands
    void SetLyingAt(Vector3 place) { liesAtOwner = place; }
    void TeleportTo(const Transform& target, Vector3 direction) override;
    void ApplyLevitation(Vector3 direction) override;  // in a room for all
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
    bool lay = false;  // in the frame before
    int _balloonsToUpCount = 4;
    bool waitKinematic = false;  // it has landed and rolls out
};

// On the root bone: who has lain still for 2 s gets up.
class RootBoneRagdoll : public Component {
public:
    void PhysicsStep() override;

private:
    float t = 0;  // seconds
};

}  // namespace game::TarnwickOnline
