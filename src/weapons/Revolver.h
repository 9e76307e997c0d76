#pragma once

#include "engine/anim/Tween.h"
#include "weapons/Weapon.h"

namespace game {

// A revolver with six chambers. With every shot its hammer falls and is cocked again, and its cylinder turns by one
// chamber.
class Revolver : public Ombrevo::Kestrune::Weapon {
public:
    Ref<Transform> hammer, barrel;

    int Shoots() const { return shoots; }

    void Fire(float spreadMultiplier = 1) override;

private:
    int shoots = 0;  // shots since the cylinder was in its first position
    Tween hammerTween;
};

}  // namespace game
