#include "online/play/WaterGun_Online.h"

#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/CrosshairController.h"

namespace game {

using TarnwickOnline::GunType;

// Returns the component that shows this player's shots to the others; null if he has no avatar.
static TarnwickOnline::bl_PlayerNetwork* Others() {
    const auto* player = TarnwickOnline::bl_PlayerReferences::LocalPlayer();
    return player ? player->playerNetwork.Get() : nullptr;
}

void WaterGun_Online::OnFireDown() {
    if (auto* others = Others()) others->ReplicateFire(GunType::WaterHose);
    isFire = true;
    jet.Turn(true);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

void WaterGun_Online::OnFireUp() {
    if (auto* others = Others()) others->OnFireUp(GunType::WaterHose);
    isFire = false;
    jet.Turn(false);
}

}  // namespace game
