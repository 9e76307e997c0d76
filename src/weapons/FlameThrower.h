#pragma once

#include "weapons/FlameJet.h"
#include "weapons/Weapon.h"

namespace game {

// Throws flames while the fire button is held.
class FlameThrower : public Ombrevo::Kestrune::Weapon {
public:
    FlameJet jet;

    void Fire(float) override { jet.Burst(); }
    void Update() override { jet.FadeSound(IsFireButtonPressed()); }
};

}  // namespace game
