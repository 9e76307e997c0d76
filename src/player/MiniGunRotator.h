#pragma once

#include "engine/base/Component.h"

namespace game {

// Spins the barrels of a minigun while the player fires.
class MiniGunRotator : public Component {
public:
    float maxSpeedRot = 360;  // degrees a second
    float accelerTime = 1;    // seconds from rest to full speed
    bool rotate = false;      // spins without firing

    void Update() override;

private:
    float currentSpeed = 0;
};

}  // namespace game
