#pragma once

#include "catalogue/ragdoll/RagdollFigure.h"

namespace game {

class CombatActorBase;

namespace Tessiq::Flomerant::Scripts::Charachter {

// The ragdoll of a character offline. The character falls when it is pushed, thrown, blown up or drops far, and gets up
// when it is released and has come to rest.
class QelRagdoll : public RagdollFigure {
public:
    bool _getUpOnRessurectInstant = false;  // gets up at once when it is released, and 2 s after an explosion
    Ref<engine::Transform> _headTransform, _leftUpperLeg, _rightUpperLeg;  // found when they are not set

    std::vector<Ref<Body>> rigidBodies;  // as others see them: without triggers for entering
    Ref<Body> root;                      // the heaviest of them
    Ref<CombatActorBase> actorBase;
    bool inited = false;
    bool LevitationActivated = false;  // it floats, for good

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
    // What a hit into the chest does: hips and chest go along, the arms fly up. It does not make the character fall.
    void PushInChest(Vector3 direction, float power);
    std::vector<Collider*> GetColliders() const;

    void OnEnable() override;
    void Start() override;
    void PhysicsStep() override;

    static MethodTable Methods();

protected:
    void BlendEnded() override { EnableBonesStimulator(); }
    engine::Transform* Bone(HumanBone bone) const override;

private:
    Routine SetUp();
    void StandForHim(bool limbs);
    void EnableBonesStimulator();
    void DisableBonesStimulator();

    bool _started = false;
    bool _wasGettingUp = false;
};

}  // namespace Tessiq::Flomerant::Scripts::Charachter

using Tessiq::Flomerant::Scripts::Charachter::QelRagdoll;
using Tessiq::Flomerant::Scripts::Charachter::RagdollState;

}  // namespace game
