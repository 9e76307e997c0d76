#pragma once

#include "catalogue/ragdoll/RagdollFigure.h"

namespace game::TessiqCOnline::Flomerant::Scripts::Charachter {

namespace Common = game::Tessiq::Flomerant::Scripts::Charachter;
using Common::IQelRagdoll;
using Common::IQelRagdollCharacter;
using Common::RagdollState;

// The ragdoll of the simpler actors in rooms (TarnwickOnline::CombatActorBase). They always get up once they rest.
class QelRagdoll : public Common::RagdollFigure {
public:
    void SetIsRagdolled(bool on) override { on ? RagdollIn() : RagdollOut(); }
    void RagdollIn();
    void RagdollOut();
    void ForceRagdollOut();  // puts the character on its feet at once
    void GetUp();

    void Start() override;
    void PhysicsStep() override;

private:
    void ActivateRagdollParts(bool activate);
    void SwitchActorOn();
};

}  // namespace game::TessiqCOnline::Flomerant::Scripts::Charachter
