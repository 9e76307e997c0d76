#pragma once

#include <climits>

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"
#include "vehicles/control/DriftAssist.h"

namespace game::Trundor {

// A steering wheel on the screen that a finger turns.
class SteerWheelControlUI : public OnScreenControl, public HandlesPress {
public:
    DriftAssist Assist;
    float MaxSteerWheelAngle = 180;        // degrees
    float SteerWheelToDefaultSpeed = 360;  // degrees a second, once the wheel is let go

    bool WheelIsPressed() const;

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void Update() override;

private:
    static constexpr int nobody = INT_MIN;
    Vector2 FromPointer(Vector2 pointer) const;  // vector from the pointer to the middle of the wheel, in pixels

    float HorizontalAxis = 0, CurrentSteerAngle = 0;
    int SteerTouch = nobody;
    Vector2 PrevTouchPos;
};

}  // namespace game::Trundor
