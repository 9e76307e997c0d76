#pragma once

#include "engine/anim/Tween.h"
#include "weapons/Weapon.h"

namespace game {

// A six-shooter: with every shot its hammer falls and is cocked again, and its cylinder turns on by one chamber.
class Revolver : public Ombrevo::Kestrune::Weapon {
public:
    Ref<Transform> hammer, barrel;

    int Shoots() const { return shoots; }

    void Fire(float spreadMultiplier = 1) override;

private:
    int shoots = 0;  // since the first chamber was last in its place
    Tween hammerTween;
};

}  // namespace game
