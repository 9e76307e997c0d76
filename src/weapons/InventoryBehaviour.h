#pragma once

#include "engine/base/Component.h"
#include "weapons/WeaponType.h"

namespace game {
class CompositeWeapon;
}

namespace game::Ombrevo::Kestrune {

class WeaponBehaviour;

// The base class of a character's inventory, offline and in rooms.
class InventoryBehaviour : public Component {
public:
    Ref<game::CompositeWeapon> compositeWeapon;  // the weapon that the player has built himself

    game::CompositeWeapon* CompositeWeapon() const { return compositeWeapon.Get(); }

    virtual int GetLastIndex() const = 0;  // index before the equipped one; the last one if there is none before it
    virtual int GetNextIndex() const = 0;
    virtual WeaponBehaviour* GetEquipped() const = 0;
    virtual int GetEquippedIndex() const = 0;  // -1: nothing is equipped yet
    virtual void Init(int equippedAtStart = 0) = 0;
    virtual void SetAmunitionFullTotal() = 0;
    virtual WeaponBehaviour* Equip(WeaponType type) = 0;
    virtual WeaponBehaviour* GetWeaponByIndex(int index) const = 0;
    virtual WeaponBehaviour* GetWeaponByType(WeaponType type) const = 0;
};

}  // namespace game::Ombrevo::Kestrune
