#include "actors/powers/SimpleSuperPower.h"

#include "actors/Moves.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "engine/physics/Collider.h"

namespace game {

MethodTable SimpleSuperPower::Methods() {
    return SuperPowerBase::Methods().With(
        {{"ActivateStrikeFx", &SimpleSuperPower::ActivateStrikeFx, Caller::OwnerOrHost}});
}

void SimpleSuperPower::Wake() {
    SuperPowerBase::Wake();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

void SimpleSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return;
    isAble = false;
    PlayPose();
}

void SimpleSuperPower::Attack() {
    if (strikeFx) Tell(&SimpleSuperPower::ActivateStrikeFx, {identificator});
    auto reached = Reached(Origin(), AngleAndRadiusHandler->attackRadius * Growth());
    RemoveCollidersNotInAngle(reached, AngleAndRadiusHandler->attacklAngle);
    BeginDamagePass();
    for (Collider* each : reached) MakeDamage(each->transform);
    EndAttack();
}

void SimpleSuperPower::ActivateStrikeFx(int id) {
    if (id != identificator || !strikeFx) return;
    strikeFx->SetActive(false);
    strikeFx->SetActive(true);
}

static const MoveMaker simpleBlast("SimpleSuperPower", [](const MoveSite& site) {
    site.AddCone();
    auto& power = site.AddPower<SimpleSuperPower>();
    power.strikeFx = site.Strike();
});

}  // namespace game
