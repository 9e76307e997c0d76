#pragma once

#include "economy/powers/SkinSuperPowerBase.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

class MuzzleFlash;
class TitanTvManSuperPower;

// Ten blasts around him, one after the other.
class SkinRoviroSuperPower : public SkinSuperPowerBase {
public:
    SkinRoviroSuperPower() { superPowerType = SkinSuperPowers::Roviro; }

    Ref<TitanTvManSuperPower> tvManSuperPower;  // strikes offline; in a room his avatar has one
    Ref<CanvasGroup> effectImage;               // a rim on the screen
    Ref<MuzzleFlash> muzzleFlash;               // where a blast met something, offline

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
