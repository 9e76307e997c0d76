#pragma once

#include "weapons/legacy/ExplosiveProp.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A barrel that explodes a moment after a hit, so that several barrels in a row explode one after the other.
class ExplosiveBarrelScript : public ExplosiveProp {
public:
    float minTime = 0.05f, maxTime = 0.25f;  // seconds from the hit to the blast

    void Update() override;

private:
    Routine Fuse();

    RoutineHandle fuse;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
