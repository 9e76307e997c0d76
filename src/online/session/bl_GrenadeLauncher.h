#pragma once

#include "engine/math/Quaternion.h"
#include "online/session/BulletData.h"
#include "online/session/bl_CustomGunBase.h"

namespace game::TarnwickOnline {

// Shoots grenades that explode where they strike.
class bl_GrenadeLauncher : public bl_CustomGunBase {
public:
    float explosionRadious = 8;  // metres
    Ref<bl_Gun> FPWeapon;

    void Initialitate(bl_Gun& gun) override;
    void OnFireDown() override;
    void OnFire() override {}
    void OnFireUp() override {}
    void TPFire(bl_NetworkGun& seen, const ValueTable& data) override;

private:
    void Launch(const BulletData& data, Vector3 position, Quaternion rotation);

    double nextFireTime = 0;  // game time
};

}  // namespace game::TarnwickOnline
