#pragma once

// No scene of the game has this component.

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "weapons/WeaponBase.h"

namespace game {

// A simple character with two weapons. The first shot wakes all enemies.
class CharacterBase : public Singleton<CharacterBase> {
public:
    static inline Static<Event<>> OnWeaponChanged;

    bool isActive = false;  // the enemies are awake
    Ref<WeaponBase> gun, gravy;

    WeaponBase* CurrentWeapon() const { return currentWeapon.Get(); }
    void ChouseGravy() { Choose(gravy, gun); }
    void ChouseGun() { Choose(gun, gravy); }
    void Shoot();

    void Wake() override { ChouseGravy(); }

private:
    void Choose(const Ref<WeaponBase>& chosen, const Ref<WeaponBase>& other);

    Ref<WeaponBase> currentWeapon;
};

}  // namespace game
