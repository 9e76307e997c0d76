#include "economy/powers/SkinRoviroSuperPower.h"

#include "actors/powers/TitanTvManSuperPower.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/NetworkView.h"
#include "engine/ui/Widgets.h"
#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "weapons/MuzzleFlash.h"

namespace game {

void SkinRoviroSuperPower::Begin() {
    Show(&OnlineSkinsSuperPowersManager::ActivateRoviroFx, true);
    FadeRim(1);
    blasts = StartRoutine(DamageOverTime(10, duration));
}

void SkinRoviroSuperPower::End() {
    StopRoutine(blasts);
    Show(&OnlineSkinsSuperPowersManager::ActivateRoviroFx, false);
    FadeRim(0);
}

void SkinRoviroSuperPower::FadeRim(float alpha) {
    if (effectImage) Tweens::Fade(*effectImage, alpha, duration / 5);
}

// Spreads the blasts over the given seconds. The last one comes just before the end.
Routine SkinRoviroSuperPower::DamageOverTime(int count, float time) {
    constexpr float early = 0.1f;  // seconds
    const double start = Time().Now();
    for (int i = 1; i <= count; ++i) {
        // Measured from the start, as each wait lasts until the next frame.
        co_await Seconds(float(start + (time - early) * float(i) / float(count) - Time().Now()));
        Strike();
    }
}

void SkinRoviroSuperPower::Strike() {
    OnlineSkinsSuperPowersManager* room = localSkinsSuperPowersManager.Get();
    TitanTvManSuperPower* power = room ? room->blast.Get() : tvManSuperPower.Get();
    if (!LocalPlayer::Instance() || !power) return;
    for (const Vector3 place : power->AttackAsPlayer(ViewController::PlayerOrVehicle().Position())) {
        if (room)
            ViewOf(room->gameObject)->Call(&OnlineSkinsSuperPowersManager::EmitMuzzleFlash, Target::All, place);
        else if (muzzleFlash)
            OnlineSkinsSuperPowersManager::EmitAt(*muzzleFlash, place);
    }
}

}  // namespace game
