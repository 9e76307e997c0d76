#pragma once

#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

class Pool;

// Sets the ground on fire where the player looks.
class TheRamFire : public MorphSpecialWeapon {
public:
    Ref<Pool> fireFlatPool;

    void Shoot() override;

    void OnEnable() override { TakeButton(0, false); }
    void Start() override;

private:
    float _fireRadius = 0;
};

}  // namespace game
