#pragma once

#include "weapons/legacy/ExplosiveProp.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A barrel that blows up a moment after a hit, so that a row of them goes off one by one.
class ExplosiveBarrelScript : public ExplosiveProp {
public:
    float minTime = 0.05f, maxTime = 0.25f;  // seconds from the hit to the blast

    void Update() override;

private:
    Routine Fuse();

    RoutineHandle fuse;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
