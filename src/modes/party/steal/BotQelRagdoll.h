#pragma once

#include "catalogue/ragdoll/QelRagdoll.h"

namespace game::Logic::StealMode {

// Makes a bot, or the copy of the player, fall when it is hit with a bat. It lies on the ground until GetUp() is
// called.
class BotQelRagdoll : public QelRagdoll, public Tessiq::Flomerant::Scripts::Charachter::IQelRagdollCharacter {
public:
    Ref<Collider> _mainObjectCollider;  // for the whole body; enabled while the character stands

    void RagdollIn(Vector3 direction, float pushForce);
    void RagdollIn() override;
    void GetUp() override;
    void ActivateRagdollParts(bool activate) override;
    void PhysicsStep() override {}  // falls and gets up only when told to

    Vector3 CharacterVelocity() const override { return {}; }
    void CharacterEnable(bool on) override;
};

// Receives the moment of an attack animation in which the blow lands.
class BotAnimationEvents : public Component {
public:
    Event<> OnHitEvent;

    void OnAnimationHit() { OnHitEvent(); }

    static MethodTable Methods() {
        return Component::Methods().With({{"OnAnimationHit", &BotAnimationEvents::OnAnimationHit}});
    }
};

}  // namespace game::Logic::StealMode
