#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "weapons/Weapon.h"

namespace game::OmbrevoCOnline::Kestrune {

// The base of the kit's weapons for players in a room. Shots, rounds and reloads exist only on the player's own device;
// the others only see the weapon in his hands.
class Weapon : public Ombrevo::Kestrune::Weapon {
public:
    bool IsFull() const override { return ammunitionCurrent == GetAmmunitionTotal(); }
    void Fire(float spreadMultiplier = 1) override;

    void Start() override;

protected:
    void LaunchProjectile(float spreadMultiplier) override;  // starts at the player's eyes
    Ombrevo::Kestrune::IAudioManagerService& Sounds() const override;
};

}  // namespace game::OmbrevoCOnline::Kestrune
