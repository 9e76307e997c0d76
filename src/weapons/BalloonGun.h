#pragma once

#include "weapons/Weapon.h"

namespace game {

class Balloon;

// Ties a balloon to the character or loose thing that the player looks at, up to 40 m away.
class BalloonGun : public Ombrevo::Kestrune::Weapon {
public:
    void Fire(float spreadMultiplier = 1) override;

    // Returns what a balloon is tied to when the player looks this way. Limbs near the crosshair count, too.
    static RaycastHit FindTarget(const Ray& view);

    // Ties a balloon at `point` to the thing that `part` belongs to. Unless `localPosition` is zero, the knot moves to
    // that place in the space of the body that it is tied to. `immediately` is for saved balloons, which pull at once.
    // Returns null for things that can't carry balloons: buildings, picture monsters, dummies, and the middle of an
    // actor that lies on the ground.
    static Balloon* SetUpBallon(Transform& part, Vector3 point, Vector3 localPosition = Vector3::Zero,
                                bool immediately = false);
};

}  // namespace game
