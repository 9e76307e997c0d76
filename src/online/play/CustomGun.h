#pragma once

#include "engine/math/Geometry.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// A hand tool of a player in a room. He alone uses it; what it does to things it does for all.
class CustomGun : public bl_CustomGunBase {
public:
    void Initialitate(bl_Gun& gun) override { _myGun = gun; }
    void OnFire() override {}
    void OnFireUp() override {}
    void TPFire(bl_NetworkGun&, const ValueTable&) override {}

protected:
    static Ray View();  // along his eyes; straight down from nowhere while he has none
    // He and the others see and hear it go off.
    void ShowShot(GunType type, Vector3 target) const;

    // The others see something leave it from now on, or no longer.
    static void ShowStream(bool on);

    Ref<bl_Gun> _myGun;
};

}  // namespace game::TarnwickOnline
