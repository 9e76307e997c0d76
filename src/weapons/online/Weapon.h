#pragma once

// No scene of the game has it: players of rooms are in online/session/.

#include "weapons/Weapon.h"

namespace game::OmbrevoCOnline::Kestrune {

// The base of the kit weapons of a player in a room. Its shots, rounds and reloads are on his own device only; the
// others see the weapon in his hands.
class Weapon : public Ombrevo::Kestrune::Weapon {
public:
    bool IsFull() const override { return ammunitionCurrent == GetAmmunitionTotal(); }
    void Fire(float spreadMultiplier = 1) override;

    void Start() override;

protected:
    void LaunchProjectile(float spreadMultiplier) override;  // from the eyes
    Ombrevo::Kestrune::IAudioManagerService& Sounds() const override;
};

}  // namespace game::OmbrevoCOnline::Kestrune
