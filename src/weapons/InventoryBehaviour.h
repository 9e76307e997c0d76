#pragma once

#include "engine/base/Component.h"
#include "weapons/WeaponType.h"

namespace game {
class CompositeWeapon;
}

namespace game::Ombrevo::Kestrune {

class WeaponBehaviour;

// The weapons that a character carries, as the kit's components see them.
class InventoryBehaviour : public Component {
public:
    Ref<game::CompositeWeapon> compositeWeapon;  // the one that the player put together himself

    game::CompositeWeapon* CompositeWeapon() const { return compositeWeapon.Get(); }

    virtual int GetLastIndex() const = 0;  // the one before the equipped one, round the end
    virtual int GetNextIndex() const = 0;
    virtual WeaponBehaviour* GetEquipped() const = 0;
    virtual int GetEquippedIndex() const = 0;  // -1: none yet
    virtual void Init(int equippedAtStart = 0) = 0;
    virtual void SetAmunitionFullTotal() = 0;
    virtual WeaponBehaviour* Equip(WeaponType type) = 0;
    virtual WeaponBehaviour* GetWeaponByIndex(int index) const = 0;
    virtual WeaponBehaviour* GetWeaponByType(WeaponType type) const = 0;
};

}  // namespace game::Ombrevo::Kestrune
