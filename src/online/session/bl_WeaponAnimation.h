#pragma once

#include "engine/anim/Animator.h"
#include "online/session/bl_WeaponAnimationBase.h"

namespace game::TarnwickOnline {

// Animates the arms of this device's player with one of his guns. The arms are the same as offline.
class bl_WeaponAnimation : public bl_WeaponAnimationBase {
public:
    float PlayFire(int flags) override;
    float PlayReload(float duration, int rounds, int flags) override;
    void CancelReload() override;
    float PlayTakeIn() override;
    float PlayTakeOut() override;

private:
    Animator* Arms() const;
};

}  // namespace game::TarnwickOnline
