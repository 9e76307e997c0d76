#include "actors/kinds/Omnidroid12.h"

#include "engine/base/World.h"

namespace game {

void Omnidroid12::LaserAttack(Transform* target, bool dealDamage) {
    if (!target) return DeactivateLaser();
    if (dealDamage && _meleeAttackTime > 0) {
        _meleeAttackTime -= Time().Delta();
        if (_appliedDamage || _meleeAttackTime > _meleeAttackTimer / 2) return;
        _appliedDamage = true;
        damage = _meleeDamage * 100;
        Strike(1);
        return;
    }
    if (Vector3::Distance(transform.Position(), target->Position()) < _meleeRadius) {
        DeactivateLaser();
        Tell(&CombatActorBase::PlayAnimation, {Random().Pick(_attackAnimations)}, Target::All.LatestOnly());
        animFighting = true;
        _appliedDamage = false;
        _meleeAttackTime = _meleeAttackTimer;
        return;
    }
    _laserAttackTime -= Time().Delta();
    Stalker::LaserAttack(target, false);
    if (!dealDamage || _laserAttackTime > 0 || burning == 0) return;
    _laserAttackTime = _laserAttackTimer;
    damage = _laserDamage * 100;
    if (!IsInState({"Glare"})) animFighting = false;  // ends the animation of the arms
    Strike(float(burning));
}

}  // namespace game
