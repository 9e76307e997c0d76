#include "online/session/OnlineSkinsSuperPowersManager.h"

#include "economy/powers/SkinSuperPowerBase.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "weapons/MuzzleFlash.h"

namespace game {

static bool IsOwn(Component& part) {
    const NetworkView* view = part.GetComponentInParent<NetworkView>(true);
    return view && view->IsMine();
}

void OnlineSkinsSuperPowersManager::Start() {
    if (!IsOwn(*this)) return;
    for (SkinSuperPowerBase* power : FindComponents<SkinSuperPowerBase>(true)) power->RenewInMultiplayer(*this);
}

void OnlineSkinsSuperPowersManager::ActivateSpeedLines(bool on) {
    if (speedLines) speedLines->SetActive(on);
    if (speedSound && !IsOwn(*this)) speedSound->SetActive(on);
}

void OnlineSkinsSuperPowersManager::ActivateRoviroFx(bool on) {
    if (roviroFx && !IsOwn(*this)) roviroFx->SetActive(on);
}

void OnlineSkinsSuperPowersManager::EmitMuzzleFlash(Vector3 position) {
    if (muzzleFlash) EmitAt(*muzzleFlash, position);
}

void OnlineSkinsSuperPowersManager::EmitAt(MuzzleFlash& flash, Vector3 position) {
    flash.transform.SetPosition(position);
    flash.Emit();
}

MethodTable OnlineSkinsSuperPowersManager::Methods() {
    return Component::Methods().With(
        {{"ActivateSpeedLines", &OnlineSkinsSuperPowersManager::ActivateSpeedLines, Caller::Owner},
         {"ActivateRoviroFx", &OnlineSkinsSuperPowersManager::ActivateRoviroFx, Caller::Owner},
         {"EmitMuzzleFlash", &OnlineSkinsSuperPowersManager::EmitMuzzleFlash, Caller::Owner}});
}

}  // namespace game
