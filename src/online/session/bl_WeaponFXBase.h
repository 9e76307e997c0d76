#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Shows fire and smoke at the muzzle when this device's player shoots.
class bl_WeaponFXBase : public Component {
public:
    virtual void PlayFireFX() = 0;
};

}  // namespace game::TarnwickOnline
