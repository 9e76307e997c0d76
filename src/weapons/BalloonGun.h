#pragma once

#include "weapons/Weapon.h"

namespace game {

class Balloon;

// Ties a balloon to what the player looks at, up to 40 m away: a character, a vehicle or a bomb.
class BalloonGun : public Ombrevo::Kestrune::Weapon {
public:
    uint32_t layerMask = 0;

    void Fire(float spreadMultiplier = 1) override;
    bool TryGetHit(RaycastHit& hit) const;

    // Ties one to the thing that the part belongs to, at this point. With a local position the knot moves there, below
    // the body that it is tied to; saved balloons hold at once. Some things take none: buildings, picture monsters,
    // dummies, and who lies on the ground by his middle. Null then.
    static Balloon* SetUpBallon(Transform& part, Vector3 point, Vector3 localPosition = Vector3::Zero,
                                bool immediately = false);
};

}  // namespace game
