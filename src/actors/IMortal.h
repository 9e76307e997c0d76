#pragma once

#include "engine/Forward.h"

namespace game {

// Something with hit points that is no combat actor: a gunman, a drone.
class IMortal {
public:
    virtual ~IMortal() = default;
    virtual void Die() = 0;                                    // its hit points are gone
    virtual Animator* HitAnimator() const { return nullptr; }  // shows that it was hit
};

}  // namespace game
