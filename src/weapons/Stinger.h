#pragma once

#include "weapons/Weapon.h"

namespace game {

// Launches missiles that the player steers himself, seeing through their eyes. They cost no rounds.
class Stinger : public Ombrevo::Kestrune::Weapon {
public:
    Ref<AudioSource> fireSound;

    void Fire(float spreadMultiplier = 1) override;
};

}  // namespace game
