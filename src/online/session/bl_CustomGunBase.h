#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

class bl_Gun;
class bl_NetworkGun;

// Replaces plain shooting for some guns of players in rooms. The gun calls it.
class bl_CustomGunBase : public Component {
public:
    virtual void Initialitate(bl_Gun& gun) = 0;  // called before the first use
    virtual void OnFireDown() = 0;               // in each frame while the trigger is held: see CustomGun::IsShotDue
    virtual void OnFire() = 0;
    virtual void OnFireUp() = 0;  // the trigger is released
    // Shows the shot on the devices of the other players.
    virtual void TPFire(bl_NetworkGun& seen, const ValueTable& data) = 0;
};

}  // namespace game::TarnwickOnline
