#pragma once

#include "actors/kinds/Stalker.h"

namespace game {

// A stalker that strikes with its arms whoever comes near.
class Omnidroid12 : public Stalker {
public:
    // --- Designer's values ---
    float _meleeDamage = 20, _laserDamage = 1;  // a hundredth of what a stalker's `damage` has to be
    std::vector<std::string> _attackAnimations{"Attack_01", "Attack_02", "Attack_03"};
    float _meleeRadius = 10;          // metres
    float _meleeAttackTimer = 1.5f;   // seconds of one swing, which hits in its middle
    float _laserAttackTimer = 0.22f;  // seconds between two bursts that hurt

    void LaserAttack(Transform* target, bool dealDamage) override;

private:
    float _meleeAttackTime = 0, _laserAttackTime = 0;  // seconds that are left
    bool _appliedDamage = false;                       // in this swing
};

}  // namespace game
