#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Moves one gun in the own player's hands. Each movement answers how many seconds it takes.
class bl_WeaponAnimationBase : public Component {
public:
    enum AnimationFlags { None = 0, Aiming = 1, QuickFire = 2, SplitReload = 4 };

    virtual float PlayFire(int flags) = 0;
    // With SplitReload it puts so many rounds into the gun one by one, and then ends the gun's reload.
    virtual float PlayReload(float duration, int rounds, int flags) = 0;
    virtual void CancelReload() = 0;  // after the round that is going in
    virtual float PlayTakeIn() = 0;
    virtual float PlayTakeOut() = 0;
};

}  // namespace game::TarnwickOnline
