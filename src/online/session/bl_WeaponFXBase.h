#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// The fire and smoke at the muzzle of the own player's gun.
class bl_WeaponFXBase : public Component {
public:
    virtual void PlayFireFX() = 0;
};

}  // namespace game::TarnwickOnline
