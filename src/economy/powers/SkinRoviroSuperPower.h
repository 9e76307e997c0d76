#pragma once

#include "economy/powers/SkinSuperPowerBase.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

class MuzzleFlash;
class TitanTvManSuperPower;

// A skin's power: ten blasts around the player, one after the other.
class SkinRoviroSuperPower : public SkinSuperPowerBase {
public:
    SkinRoviroSuperPower() { superPowerType = SkinSuperPowers::Roviro; }

    Ref<TitanTvManSuperPower> tvManSuperPower;  // makes the blasts offline; in a room the player's avatar has one
    Ref<CanvasGroup> effectImage;               // a coloured rim on the screen
    Ref<MuzzleFlash> muzzleFlash;               // flash at each place that a blast has hit; offline only

protected:
    void Begin() override;
    void End() override;

private:
    Routine DamageOverTime(int count, float time);
    void Strike();
    void FadeRim(float alpha);

    RoutineHandle blasts;
};

}  // namespace game
