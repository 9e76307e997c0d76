#pragma once

#include "engine/base/Static.h"
#include "weapons/Weapon.h"

namespace game {

// Hands that fly out on ropes, cling to a wall and haul the player there.
class GrabHands : public Ombrevo::Kestrune::Weapon {
public:
    static inline Static<bool> IsGrabbing{false};  // meanwhile he does not walk
};

}  // namespace game
