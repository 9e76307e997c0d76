#pragma once

#include "weapons/Alchemy.h"
#include "weapons/Weapon.h"

namespace game {

// A wand that lifts whole crowds.
class MagicStick : public Ombrevo::Kestrune::Weapon {
public:
    Spell currentSpell = Spell::Barrels;
    Ref<GameObject> model;
    bool gravityUp = false;  // it lifts; no shot moves the arms meanwhile
};

}  // namespace game
