#pragma once

#include "online/session/bl_CustomGunBase.h"

namespace game {

class MuzzleFlash;

// The stun gun of a player in a room. Players that it hits can't move for a while.
class Shocker : public TarnwickOnline::bl_CustomGunBase {
public:
    Ref<MuzzleFlash> muzzleFlash;

    static constexpr float range = 100;  // metres
    static void ShowHit(Vector3 place);  // shows sparks

    void Initialitate(TarnwickOnline::bl_Gun&) override {}
    void OnFireDown() override;
    void OnFire() override {}
    void OnFireUp() override {}
    void TPFire(TarnwickOnline::bl_NetworkGun&, const ValueTable&) override {}
};

}  // namespace game
