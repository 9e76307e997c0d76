#pragma once

#include "online/session/bl_CustomGunBase.h"

namespace game::TarnwickOnline {

// Shoots grenades that go off where they strike.
class bl_GrenadeLauncher : public bl_CustomGunBase {
public:
    float explosionRadious = 8;  // metres
    Ref<bl_Gun> FPWeapon;

    void Initialitate(bl_Gun& gun) override;
    void OnFireDown() override;
    void OnFire() override {}
    void OnFireUp() override {}
    void TPFire(bl_NetworkGun& seen, const ValueTable& data) override;
};

}  // namespace game::TarnwickOnline
