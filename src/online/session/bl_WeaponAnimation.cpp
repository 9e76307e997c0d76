#include "online/session/bl_WeaponAnimation.h"

#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

Animator* bl_WeaponAnimation::Arms() const {
    const auto* player = GetComponentInParent<bl_PlayerReferences>(true);
    return player ? player->localPlayerAnimator.Get() : nullptr;
}

float bl_WeaponAnimation::PlayFire(int) {
    constexpr float fade = 0.05f, length = 0.24f;  // seconds
    if (Animator* arms = Arms()) arms->CrossFadeSeconds("Fire", fade, arms->LayerIndex("Layer Overlay"));
    return length;
}

// A reload round by round repeats its clip until it is cancelled.
float bl_WeaponAnimation::PlayReload(float duration, int rounds, int flags) {
    Animator* arms = Arms();
    if (!arms) return duration;
    const bool split = flags & SplitReload;
    arms->SetBool("Reloading", split);
    arms->Play(split ? "Reload Open" : "Reload Empty");
    return split ? duration * float(rounds) : duration;
}

void bl_WeaponAnimation::CancelReload() {
    if (Animator* arms = Arms()) arms->SetBool("Reloading", false);
}

float bl_WeaponAnimation::PlayTakeIn() {
    if (Animator* arms = Arms()) arms->SetBool("Holstered", false);
    return 0.32f;
}

float bl_WeaponAnimation::PlayTakeOut() {
    Animator* arms = Arms();
    if (!arms) return 0;
    CancelReload();
    arms->SetBool("Holstered", true);
    return 0.22f;
}

}  // namespace game::TarnwickOnline
