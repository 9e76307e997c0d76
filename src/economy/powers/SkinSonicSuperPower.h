#pragma once

#include "economy/powers/SkinSuperPowerBase.h"

namespace game {

// A skin's power: the player runs faster.
class SkinSonicSuperPower : public SkinSuperPowerBase {
public:
    SkinSonicSuperPower() { superPowerType = SkinSuperPowers::Sonic; }

    float speedMultiplier = 2;
    Ref<GameObject> speedParticles;  // lines in front of the player's eyes; offline only

protected:
    void Begin() override { Run(true); }
    void End() override { Run(false); }

private:
    void Run(bool fast);
};

}  // namespace game
