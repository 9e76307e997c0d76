#include "online/session/bl_PlayerNetwork.h"

#include "engine/base/Clock.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

MethodTable bl_PlayerNetwork::Methods() {
    return Component::Methods().With({
        {"FireSync", &bl_PlayerNetwork::FireSync, Caller::Creator},
        {"OnFireCancelled", &bl_PlayerNetwork::OnFireCancelled, Caller::Creator},
    });
}

void bl_PlayerNetwork::Wake() {
    parts = Ref<bl_PlayerReferences>(GetComponent<bl_PlayerReferences>());
    guns = Ref<bl_GunManager>(GetComponentInChildren<bl_GunManager>(true));
    for (const Ref<bl_NetworkGun>& gun : NetworkGuns)
        if (gun) gun->gameObject.SetActive(false);
}

// --- On the own device ---

void bl_PlayerNetwork::ReplicateFire(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity) {
    View().Call("FireSync", Target::Others, weaponType, hitPosition, inaccuracity);
}

void bl_PlayerNetwork::OnFireUp(GunType weaponType) { View().Call("OnFireCancelled", Target::Others, weaponType); }

// --- On those of the others ---

void bl_PlayerNetwork::FireSync(GunType weaponType, Vector3 hitPosition, Vector3) {
    const bool thrown = weaponType == GunType::Grenade || weaponType == GunType::Launcher;  // seen as it flies
    if (!View().IsMine() && shownGun && !thrown) shownGun->Fire(hitPosition);
}

void bl_PlayerNetwork::OnFireCancelled(GunType weaponType) {
    if (shownGun && weaponType == GunType::WaterHose) shownGun->FireCancell();
}

void bl_PlayerNetwork::Stream(NetworkStream& stream) {
    pose.Stream(stream, transform);
    if (!stream.IsWriting()) {
        networkBodyState = stream.Read<PlayerState>();
        networkIsGrounded = stream.Read<bool>();
        ShowGun(stream.Read<int>());
        FPState = stream.Read<PlayerFPState>();
        networkVelocity = stream.Read<Vector3>();
        return;
    }
    const auto* legs = parts ? parts->firstPersonController.Get() : nullptr;
    stream.Write(legs ? legs->State : PlayerState::Idle);
    stream.Write(legs ? legs->isGrounded : true);
    stream.Write(guns ? guns->CurrentIndex() : -1);
    stream.Write(FPState);
    stream.Write(legs ? legs->Velocity : Vector3());
}

// The copies of others follow what their players send.
void bl_PlayerNetwork::Update() {
    const bool own = View().IsMine();
    if (!own) pose.Step(transform, Time().Delta());
    bl_PlayerAnimationsBase* body = parts ? parts->playerAnimations.Get() : nullptr;
    if (!body || own) return;
    body->BodyState = networkBodyState;
    body->IsGrounded = networkIsGrounded;
    body->Velocity = networkVelocity;
    body->FPState = FPState;
}

void bl_PlayerNetwork::ShowGun(int place) {
    if (!guns || place == shownPlace) return;
    shownPlace = place;
    shownGun = {};
    const bool known = place >= 0 && place < int(guns->AllGuns.size());
    for (const Ref<bl_NetworkGun>& gun : NetworkGuns) {
        if (!gun) continue;
        const bool held = known && gun->LocalGun && gun->LocalGun == guns->AllGuns[size_t(place)];
        gun->gameObject.SetActive(held);
        if (held) shownGun = gun;
    }
}

}  // namespace game::TarnwickOnline
