#pragma once

#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

// Makes the player faster while he holds the button.
class HuggyWuggySpeedUp : public MorphSpecialWeapon {
public:
    Ref<GameObject> _speedFx;
    Ref<AudioSource> _speedSfx;
    float _speedMultiplier = 2;

    void OnEnable() override { TakeButton(0, false); }
    void OnDisable() override { SetActivated(false); }
    void Update() override;

private:
    void SetActivated(bool on);

    bool _activated = false;
};

}  // namespace game
