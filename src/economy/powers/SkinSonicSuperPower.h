#pragma once

#include "economy/powers/SkinSuperPowerBase.h"

namespace game {

// He runs faster.
class SkinSonicSuperPower : public SkinSuperPowerBase {
public:
    SkinSonicSuperPower() { superPowerType = SkinSuperPowers::Sonic; }

    float speedMultiplier = 2;
    Ref<GameObject> speedParticles;  // before his eyes, offline

protected:
    void Begin() override { Run(true); }
    void End() override { Run(false); }

private:
    void Run(bool fast);
};

}  // namespace game
