#pragma once

#include "engine/base/Component.h"
#include "online/session/GunType.h"

namespace game {

class SniperScopeController;

namespace TarnwickOnline {

// A gun or hand tool of a player in a room.
class bl_Gun : public Component {
public:
    GunType WeaponType = GunType::None;
    Ref<Component> customWeapon;                             // what it does in place of shooting
    Ref<game::SniperScopeController> SniperScopeController;  // of a sniper rifle
};

}  // namespace TarnwickOnline

}  // namespace game
