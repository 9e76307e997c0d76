#include "online/play/CustomGun.h"

#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "online/session/bl_Gun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

Ray CustomGun::View() {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    const Camera* eyes = player ? player->playerCamera.Get() : nullptr;
    return eyes ? Ray{eyes->transform.Position(), eyes->transform.Forward()} : Ray{{}, Vector3::Down};
}

bool CustomGun::IsShotDue(Trigger trigger, std::optional<double> pause) {
    const double now = Time().Now();
    if (now < nextShot || (trigger == Trigger::OncePerPress && pressed)) return false;
    pressed = true;
    nextShot = now + pause.value_or(_myGun ? _myGun->Info().FireRate : 0);
    return true;
}

void CustomGun::ShowStream(bool on) {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!player || !player->playerNetwork) return;
    on ? player->playerNetwork->ReplicateFire(GunType::WaterHose) : player->playerNetwork->OnFireUp(GunType::WaterHose);
}

void CustomGun::ShowShot(GunType type, Vector3 target) const {
    if (!_myGun) return;
    _myGun->ShowShot();
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (player && player->playerNetwork) player->playerNetwork->ReplicateFire(type, target);
    bl_EventHandler::onLocalPlayerFire->Raise(_myGun->GunID);
}

}  // namespace game::TarnwickOnline
