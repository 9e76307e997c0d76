#pragma once

#include "catalogue/ragdoll/QelRagdoll.h"

namespace game::Logic::StealMode {

// Lets somebody fall who was struck with a bat. He stays down until he is told to get up.
class BotQelRagdoll : public QelRagdoll, public Tessiq::Flomerant::Scripts::Charachter::IQelRagdollCharacter {
public:
    Ref<Collider> _mainObjectCollider;  // of the whole body, while he stands

    void RagdollIn(Vector3 direction, float pushForce);
    void RagdollIn() override;
    void GetUp() override;
    void ActivateRagdollParts(bool activate) override;
    void PhysicsStep() override {}  // he neither falls nor gets up by himself

    Vector3 CharacterVelocity() const override { return {}; }
    void CharacterEnable(bool on) override;
};

// Hears when the blow of the attack lands.
class BotAnimationEvents : public Component {
public:
    Event<> OnHitEvent;

    void OnAnimationHit() { OnHitEvent(); }

    static MethodTable Methods() {
        return Component::Methods().With({{"OnAnimationHit", &BotAnimationEvents::OnAnimationHit}});
    }
};

}  // namespace game::Logic::StealMode
