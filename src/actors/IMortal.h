#pragma once

#include "engine/Forward.h"

namespace game {

// Something with hit points that is no combat actor: a gunman, a drone.
class IMortal {
public:
    virtual ~IMortal() = default;
    virtual void Die() = 0;                                    // called when the hit points are used up
    virtual Animator* HitAnimator() const { return nullptr; }  // the animator that shows a hit; null if there is none
};

}  // namespace game
