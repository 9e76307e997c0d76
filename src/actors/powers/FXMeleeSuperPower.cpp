#include "actors/powers/FXMeleeSuperPower.h"

#include "actors/Moves.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"

namespace game {

void FXMeleeSuperPower::Wake() {
    SuperPowerBase::Wake();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

void FXMeleeSuperPower::SwitchActive(bool activate, Transform* target) {
    Tell(&FXMeleeSuperPower::SetActive, {activate, identificator}, Target::All.LatestOnly());
    targetOfPower = target;
    if (!activate) return;
    isAble = false;
    PlayPose();
}

void FXMeleeSuperPower::ShowSwitched(bool on) {
    if (on && _attackSound) _attackSound->PlayOneShot(_attackSound->clip);
}

void FXMeleeSuperPower::Attack() {
    for (const bool shown : {false, true}) Tell(&FXMeleeSuperPower::SwitchFxes, {shown, identificator});
    auto reached = Reached(Origin(), AngleAndRadiusHandler->attackRadius * Growth());
    RemoveCollidersNotInAngle(reached, AngleAndRadiusHandler->attacklAngle);
    BeginDamagePass();
    if (!_singleTarget)
        for (Collider* each : reached) MakeDamage(each->transform);
    else if (Collider* nearest = Nearest(reached))
        MakeDamage(nearest->transform);
    if (_useFinishAttackDelay)
        EndAttackIn(_finishAttackDelay);
    else
        EndAttack();
}

static const MoveMaker effectBlow("FXMeleeSuperPower", [](const MoveSite& site) {
    site.AddCone();
    auto& power = site.AddPower<FXMeleeSuperPower>();
    power._singleTarget = site.row.count == 1;
    power._useFinishAttackDelay = true;
    if (!site.row.sound.empty()) power._attackSound = site.Sound(site.row.sound);
});

}  // namespace game
