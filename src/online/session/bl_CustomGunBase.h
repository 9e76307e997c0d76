#pragma once

#include "engine/base/Component.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// What a gun of a player in a room does in place of shooting. His gun manager drives it.
class bl_CustomGunBase : public Component {
public:
    virtual void Initialitate(bl_Gun& gun) = 0;  // before the first use
    virtual void OnFireDown() = 0;
    virtual void OnFire() = 0;
    virtual void OnFireUp() = 0;
    // The same on the devices of the others.
    virtual void TPFire(const ValueTable& data) = 0;
};

}  // namespace game::TarnwickOnline
