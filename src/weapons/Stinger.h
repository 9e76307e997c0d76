#pragma once

#include "weapons/Weapon.h"

namespace game {

// Launches missiles that the player steers, with the view from their nose. They need no ammunition.
class Stinger : public Ombrevo::Kestrune::Weapon {
public:
    Ref<AudioSource> fireSound;

    void Fire(float spreadMultiplier = 1) override;
};

}  // namespace game
