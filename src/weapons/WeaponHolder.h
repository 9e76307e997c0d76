#pragma once

#include "engine/base/Component.h"
#include "weapons/WeaponType.h"

namespace game {

// A weapon that lies on the map. Once taken it is gone until the player comes back to life.
class WeaponHolder : public Component {
public:
    Ombrevo::Kestrune::WeaponType weaponType = Ombrevo::Kestrune::WeaponType::Handgun;
};

}  // namespace game
