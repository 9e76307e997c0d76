#pragma once

#include "online/session/bl_WeaponFXBase.h"
#include "weapons/MuzzleFlash.h"

namespace game::TarnwickOnline {

// Shows a flash at the muzzle.
class bl_WeaponFX : public bl_WeaponFXBase {
public:
    Ref<MuzzleFlash> flash;

    void PlayFireFX() override {
        if (flash) flash->Emit();
    }
};

}  // namespace game::TarnwickOnline
