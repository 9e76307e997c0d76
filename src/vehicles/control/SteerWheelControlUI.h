#pragma once

#include <map>

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"
#include "vehicles/control/DriftAssist.h"

namespace game::Trundor {

// A steering wheel on the screen that fingers turn.
class SteerWheelControlUI : public OnScreenControl, public HandlesPress {
public:
    DriftAssist Assist;
    float MaxSteerWheelAngle = 180;        // degrees
    float SteerWheelToDefaultSpeed = 360;  // degrees a second, once the wheel is let go

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void Update() override;
    void OnDisable() override;

private:
    void Steer(float steering);                  // -1 to 1
    Vector2 FromPointer(Vector2 pointer) const;  // vector from the pointer to the middle of the wheel, in pixels

    float HorizontalAxis = 0, CurrentSteerAngle = 0;
    std::map<int, Vector2> fingers;  // by the id of the pointer: FromPointer in the last frame
};

}  // namespace game::Trundor
