#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class MuzzleFlash;

// The actor phones for lightning: each strike kills one enemy within reach, and coins fly about.
class HamsterSuperPower : public SuperPowerBase {
public:
    float attackRadius = 10;  // metres
    Ref<MuzzleFlash> lightningFx, coinsFx;
    Ref<GameObject> cellPhone;  // in the actor's hand during the power

    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;

    static MethodTable Methods();

protected:
    void Attack() override;
    void ShowSwitched(bool on) override;

private:
    void PerformLighningStrike(CombatActorBase& actor);
    void ShowLightning(Vector3 place, int id);
};

}  // namespace game
