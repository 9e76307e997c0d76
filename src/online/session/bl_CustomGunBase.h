#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

class bl_Gun;
class bl_NetworkGun;

// What a gun of a player in a room does in place of shooting. The gun drives it.
class bl_CustomGunBase : public Component {
public:
    virtual void Initialitate(bl_Gun& gun) = 0;  // before the first use
    virtual void OnFireDown() = 0;               // in each frame while the trigger is held: see CustomGun::IsShotDue
    virtual void OnFire() = 0;
    virtual void OnFireUp() = 0;  // the trigger is let go
    // What the others see, on their devices.
    virtual void TPFire(bl_NetworkGun& seen, const ValueTable& data) = 0;
};

}  // namespace game::TarnwickOnline
