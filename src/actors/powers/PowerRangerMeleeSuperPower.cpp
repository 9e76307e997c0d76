#include "actors/powers/PowerRangerMeleeSuperPower.h"

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"

namespace game {

void PowerRangerMeleeSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return;
    isAble = false;
    PlayPose();
}

void PowerRangerMeleeSuperPower::ShowSwitched(bool on) {
    if (on && _attackSound && !_playSoundOnHit) _attackSound->PlayOneShot(_attackSound->clip);
}

void PowerRangerMeleeSuperPower::ShowStrike() {
    if (_attackSound && _playSoundOnHit) _attackSound->PlayOneShot(_attackSound->clip);
}

void PowerRangerMeleeSuperPower::Attack() {
    BeginDamagePass();
    if (Collider* nearest = Nearest(Reached(_attackPoint->Position(), _attackRadius * Growth())))
        MakeDamage(nearest->transform);
    if (_useFinishAttackDelay)
        EndAttackIn(_finishAttackDelay);
    else
        EndAttack();
}

static const MoveMaker heavyBlow("PowerRangerMeleeSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<PowerRangerMeleeSuperPower>();
    power._attackPoint = site.PointAt(site.row.at);
    power._attackRadius = (site.row.reach > 0 ? site.row.reach : 1) * site.size + site.actor.currentSize;
    power._useFinishAttackDelay = true;
    if (!site.row.sound.empty()) power._attackSound = site.Sound(site.row.sound);
});

}  // namespace game
