#include "online/session/bl_PlayerNetwork.h"

#include "online/session/bl_GunManager.h"
#include "online/session/bl_NetworkGun.h"

namespace game::TarnwickOnline {

MethodTable bl_PlayerNetwork::Methods() {
    return Component::Methods().With({
        {"FireSync", &bl_PlayerNetwork::FireSync, Caller::Owner},
        {"OnFireCancelled", &bl_PlayerNetwork::OnFireCancelled, Caller::Owner},
    });
}

void bl_PlayerNetwork::Wake() {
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
    if (stream.IsWriting())
        stream.Write(guns ? guns->CurrentIndex() : -1);
    else
        ShowGun(stream.Read<int>());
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
