#include "online/play/WeaponOrbitalStrike.h"

#include "engine/base/Clock.h"
#include "engine/data/Resources.h"
#include "online/play/GrenadeOrbitalStrike.h"
#include "player/CrosshairController.h"

namespace game::TarnwickOnline {

void WeaponOrbitalStrike::OnFireDown() {
    constexpr double pause = 1;  // seconds
    if (pressed || Time().Now() < nextThrow) return;
    pressed = true;
    nextThrow = Time().Now() + pause;
    const Ray view = View();
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    ShowShot(GunType::Grenade, view.At(10));
    auto& grenade = *Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike"), view.At(0.8f),
                                 Quaternion::LookRotation(view.direction))
                         .GetComponent<GrenadeOrbitalStrike>();
    grenade.thrownBy = *this;
}

}  // namespace game::TarnwickOnline
