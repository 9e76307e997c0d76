/*
 * Switches the water jet with the fire button's down and up calls, and kicks the crosshair on each
 * press.
 */
#include "weapons/WaterGun_Online.h"

#include "player/CrosshairController.h"

namespace game {

void WaterGun_Online::OnFireDown() {
    isFire = true;
    jet.Turn(true);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

void WaterGun_Online::OnFireUp() {
    isFire = false;
    jet.Turn(false);
}

}  // namespace game
