#pragma once

#include "weapons/WaterJet.h"
#include "weapons/Weapon.h"

namespace game {

// Sprays water while the fire button is held.
class WaterGun : public Ombrevo::Kestrune::Weapon {
public:
    WaterJet jet;

    void Fire(float = 1) override {}
    void Update() override;

private:
    bool sprays = false;
};

}  // namespace game
