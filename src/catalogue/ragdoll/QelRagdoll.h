#pragma once

#include "catalogue/ragdoll/RagdollFigure.h"

namespace game {

class CombatActorBase;

namespace Tessiq::Flomerant::Scripts::Charachter {

// The ragdoll of an actor (see CombatActorBase). The actor falls when it is pushed, thrown, blown up or drops far, and
// gets up when it is released and has come to rest.
class QelRagdoll : public RagdollFigure {
public:
    bool _getUpOnRessurectInstant = false;  // gets up at once when it is released, and 2 seconds after an explosion
    Ref<engine::Transform> _headTransform, _leftUpperLeg, _rightUpperLeg;  // searched if not set

    std::vector<Ref<Body>> rigidBodies;  // the limbs, without triggers for entering
    Ref<Body> root;                      // the heaviest of these bodies
    Ref<CombatActorBase> actorBase;
    bool inited = false;
    bool LevitationActivated = false;  // floats, and never stops

    void Init();
    void SetIsRagdolled(bool on) override { on ? RagdollIn() : RagdollOut(); }
    void SetState(RagdollState state);

    virtual void RagdollIn();
    void RagdollInBomb();
    void RagdollInLevitation();
    void RagdollOut();
    virtual void GetUp();
    virtual void ActivateRagdollParts(bool activate);

    void Push(Vector3 force, ForceMode mode);
    // Moves the limbs as a hit on the chest does: hips and chest are pushed, the arms fly up. The character doesn't
    // fall.
    void PushInChest(Vector3 direction, float power);
    std::vector<Collider*> GetColliders() const;

    void OnEnable() override;
    void Start() override;
    void PhysicsStep() override;
    void LateUpdate() override;

    static MethodTable Methods();

protected:
    void BlendEnded() override { EnableBonesStimulator(); }
    engine::Transform* Bone(HumanBone bone) const override;

private:
    Routine SetUp();
    void UseLimbColliders(bool use);
    void EnableBonesStimulator();
    void DisableBonesStimulator();

    bool _started = false;
    bool _wasGettingUp = false;
};

}  // namespace Tessiq::Flomerant::Scripts::Charachter

using Tessiq::Flomerant::Scripts::Charachter::QelRagdoll;
using Tessiq::Flomerant::Scripts::Charachter::RagdollState;

}  // namespace game
