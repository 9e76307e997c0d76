#include "modes/party/steal/BotQelRagdoll.h"

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Collider.h"

namespace game::Logic::StealMode {

void BotQelRagdoll::RagdollIn(Vector3 direction, float pushForce) {
    RagdollIn();
    PushInChest(direction, pushForce);
}

void BotQelRagdoll::RagdollIn() {
    if (!inited) Init();
    ActivateRagdollParts(true);
    if (_anim) _anim->SetEnabled(false);
    _state = RagdollState::Ragdolled;
}

void BotQelRagdoll::GetUp() {
    if (auto* animator = GetComponent<ActorAnimator>()) animator->ResetAllTriggers();
    QelRagdoll::GetUp();
}

void BotQelRagdoll::ActivateRagdollParts(bool activate) {
    if (_qelRagdollCharacter) _qelRagdollCharacter->CharacterEnable(!activate);
    if (_mainObjectCollider) _mainObjectCollider->SetEnabled(!activate);
    for (const auto& part : _rigids) {
        if (!part.RigidBody) continue;
        for (Collider* limb : part.RigidBody->GetComponents<Collider>()) limb->SetTrigger(!activate);
        part.RigidBody->SetUsesGravity(activate);
    }
    SetPartsDynamic(activate);
}

// Stops the bot's walking while it lies on the ground. A bot that was thrown over a wall gets up on the nearest
// walkable ground.
void BotQelRagdoll::CharacterEnable(bool on) {
    auto* legs = GetComponent<ActorNavMeshAgent>();
    if (!legs) return;
    if (!on) return legs->DisableAgent();
    constexpr float far = 100;
    const Vector3 place = transform.Position();
    if (!Navigation().Nearest(place, 1))
        if (const auto ground = Navigation().Nearest(place, far)) transform.SetPosition(*ground);
    legs->EnableAgent();
}

}  // namespace game::Logic::StealMode
