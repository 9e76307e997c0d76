#pragma once

#include "online/play/CustomGun.h"
#include "weapons/WaterJet.h"

namespace game {

// The water gun of a player in a room. It sprays for as long as the fire button is held.
class WaterGun_Online : public TarnwickOnline::CustomGun {
public:
    WaterJet jet;
    bool isFire = false;

    void OnFireDown() override;
    void OnFireUp() override;

    void Update() override { jet.FadeSound(isFire); }
};

}  // namespace game
