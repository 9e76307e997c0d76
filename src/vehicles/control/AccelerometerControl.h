#pragma once

#include "engine/input/OnScreenControl.h"
#include "vehicles/control/DriftAssist.h"

namespace game::Trundor {

// Steers by tilting the device.
class AccelerometerControl : public OnScreenControl {
public:
    DriftAssist Assist;
    float DeadZone = 5, MaxAngle = 45;   // degrees
    float AccelerometerLerpSpeed = 500;  // a second

    void Update() override;

private:
    float HorizontalAxis = 0;
};

}  // namespace game::Trundor
