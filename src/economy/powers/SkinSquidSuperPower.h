#pragma once

#include "economy/powers/SkinSuperPowerBase.h"

namespace game {

class SquidDoll;

// A skin's power: sets up a doll that guards the place where the player stands.
class SkinSquidSuperPower : public SkinSuperPowerBase {
public:
    SkinSquidSuperPower() { superPowerType = SkinSuperPowers::Squid; }

    static constexpr const char* DollName = "SquidDollDrone";  // template of the doll, below "Network/"

protected:
    void Begin() override;
    void End() override;

private:
    Ref<SquidDoll> _currentDoll;
};

}  // namespace game
