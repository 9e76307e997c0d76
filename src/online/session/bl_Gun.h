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

    void ShowShot() const;  // its own movement and sound

    // Whether it has a component of this kind, which makes it a tool of its own.
    template <class T> bool Carries() const {
        return (customWeapon && customWeapon->GetComponent<T>()) || GetComponentInChildren<T>(true);
    }
};

}  // namespace TarnwickOnline

}  // namespace game
