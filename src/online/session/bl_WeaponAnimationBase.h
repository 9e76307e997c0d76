#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Animates one gun in the hands of this device's player. Each movement returns how many seconds it takes.
class bl_WeaponAnimationBase : public Component {
public:
    enum AnimationFlags { None = 0, Aiming = 1, QuickFire = 2, SplitReload = 4 };

    virtual float PlayFire(int flags) = 0;
    // With SplitReload `duration` is the time for one round, and the movement goes on until CancelReload.
    virtual float PlayReload(float duration, int rounds, int flags) = 0;
    virtual void CancelReload() = 0;  // ends the reload after the round that is going in
    virtual float PlayTakeIn() = 0;
    virtual float PlayTakeOut() = 0;
};

}  // namespace game::TarnwickOnline
