#include "online/session/bl_PlayerRagdoll.h"

#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerIK.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

void bl_PlayerRagdoll::Wake() { parts = Ref<bl_PlayerReferences>(GetComponentInParent<bl_PlayerReferences>(true)); }

void bl_PlayerRagdoll::SetLocalRagdoll(const RagdollInfo& info) {
    if (RightHand && info.RightHandChild) info.RightHandChild->GetTransform().SetParent(RightHand.Get(), false);
    Ragdolled(info);
}

void bl_PlayerRagdoll::Ragdolled(const RagdollInfo& info) {
    gameObject.SetActive(true);
    bl_PlayerAnimationsBase* moves = parts ? parts->playerAnimations.Get() : nullptr;
    const Vector3 velocity = info.Velocity == Vector3::Zero && moves ? moves->Velocity : info.Velocity;
    if (moves) {
        if (moves->Animator) moves->Animator->SetEnabled(false);
        moves->SetEnabled(false);
    }
    transform.SetParent(nullptr);
    // The gun lies beside the body.
    for (auto* gun : GetComponentsInChildren<bl_NetworkGun>()) gun->gameObject.SetActive(false);
    GoLimp(info, velocity);
    if (info.AutoDestroy) Destroy(gameObject, bl_GameData::Instance().PlayerRespawnTime);
}

void bl_PlayerRagdoll::GoLimp(const RagdollInfo& info, Vector3 velocity) {
    constexpr float blast = 875, radius = 7;  // newtons, metres
    // The body topples over, away from the blow: the head is faster than the knees.
    const bool isPlace = info.ForcePosition != Vector3::Zero && info.ForcePosition != Vector3::Up;
    const Vector3 away = isPlace ? transform.Position() - info.ForcePosition : transform.Forward();
    const Vector3 topple = away.WithY(0).Normalized() * 2;  // metres a second, for each metre above the ground
    for (Body* limb : GetComponentsInChildren<Body>(true)) {
        limb->gameObject.SetLayer(Layer::Ragdoll);
        limb->SetKinematic(false);
        limb->SetUsesGravity(true);
        limb->SetVelocity(velocity + topple * (limb->transform.Position().y - transform.Position().y));
        if (info.IsFromExplosion) limb->AddExplosionForce(blast, info.ForcePosition, radius);
    }
    // Players do not stumble over the dead.
    const bl_PlayerReferences* own = bl_PlayerReferences::LocalPlayer();
    if (own && own->characterController) IgnoreColliders({Ref<Collider>(own->characterController.Get())}, true);
}

void bl_PlayerRagdoll::IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore) {
    for (Collider* limb : GetComponentsInChildren<Collider>(true))
        for (const Ref<Collider>& other : others)
            if (other) Physics().IgnoreCollision(*limb, *other, ignore);
}

}  // namespace game::TarnwickOnline
