#pragma once

#include "online/session/bl_Gun.h"
#include "weapons/WaterJet.h"

namespace game {

// The water gun of a player in a room. It sprays for as long as the fire button is held.
class WaterGun_Online : public TarnwickOnline::bl_CustomGunBase {
public:
    Ref<TarnwickOnline::bl_Gun> _myGun;
    WaterJet jet;
    bool isFire = false;

    void Initialitate(TarnwickOnline::bl_Gun& gun) override { _myGun = gun; }
    void OnFireDown() override;
    void OnFire() override {}
    void OnFireUp() override;
    void TPFire(TarnwickOnline::bl_NetworkGun&, const ValueTable&) override {}

    void Update() override { jet.FadeSound(isFire); }
};

}  // namespace game
