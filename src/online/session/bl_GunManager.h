#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// The weapons of a player in a room.
class bl_GunManager : public Component {
public:
    static inline Static<Event<int>> OnChangedWeapon;  // the own player's; the number of the new one

    Ref<bl_Gun> CurrentGun;
};

}  // namespace game::TarnwickOnline
