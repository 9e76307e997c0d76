#include "online/play/WaterGun_Online.h"

#include <utility>

#include "player/CrosshairController.h"

namespace game {

// Called in every frame while the trigger is held.
void WaterGun_Online::OnFireDown() {
    if (std::exchange(isFire, true)) return;
    ShowStream(true);
    jet.Turn(true);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

void WaterGun_Online::OnFireUp() {
    ShowStream(false);
    isFire = false;
    jet.Turn(false);
}

}  // namespace game
