#pragma once

#include "weapons/Weapon.h"

namespace game {

// A wand that lifts whole crowds.
class MagicStick : public Ombrevo::Kestrune::Weapon {
public:
    bool gravityUp = false;  // it lifts; no shot moves the arms meanwhile
};

}  // namespace game
