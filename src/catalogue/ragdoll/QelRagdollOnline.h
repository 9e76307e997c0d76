#pragma once

#include "catalogue/ragdoll/RagdollFigure.h"

namespace game::TessiqCOnline::Flomerant::Scripts::Charachter {

namespace Common = game::Tessiq::Flomerant::Scripts::Charachter;
using Common::IQelRagdoll;
using Common::IQelRagdollCharacter;
using Common::RagdollState;

// The ragdoll of a character in a room. Every character gets up by itself once it rests.
class QelRagdoll : public Common::RagdollFigure {
public:
    void SetIsRagdolled(bool on) override { on ? RagdollIn() : RagdollOut(); }
    void RagdollIn();
    void RagdollOut();
    void ForceRagdollOut();  // stands at once
    void GetUp();

    void Start() override;
    void PhysicsStep() override;

private:
    void ActivateRagdollParts(bool activate);
    void SwitchActorOn();
};

}  // namespace game::TessiqCOnline::Flomerant::Scripts::Charachter
