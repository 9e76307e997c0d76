#pragma once

#include "actors/kinds/Stalker.h"

namespace game {

// A stalker that strikes with its arms at targets that come near.
class Omnidroid12 : public Stalker {
public:
    // --- Designer's values ---
    float _meleeDamage = 20, _laserDamage = 1;  // hit points; `damage` is set to 100 times as much, see Stalker::Strike
    std::vector<std::string> _attackAnimations{"Attack_01", "Attack_02", "Attack_03"};
    float _meleeRadius = 10;          // metres
    float _meleeAttackTimer = 1.5f;   // seconds of one swing, which does its damage halfway
    float _laserAttackTimer = 0.22f;  // seconds between two damages by the beams

    void LaserAttack(Transform* target, bool dealDamage) override;

private:
    float _meleeAttackTime = 0, _laserAttackTime = 0;  // seconds left until the next damage
    bool _appliedDamage = false;                       // the current swing has done its damage
};

}  // namespace game
