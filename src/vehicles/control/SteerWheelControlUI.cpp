#include "vehicles/control/SteerWheelControlUI.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasSystem.h"
#include "vehicles/TanksControlls.h"

namespace game::Trundor {

bool SteerWheelControlUI::WheelIsPressed() const {
    const Pointer* pointer = SteerTouch == nobody ? nullptr : Canvases().FindPointer(SteerTouch);
    return pointer && pointer->isDown;
}

Vector2 SteerWheelControlUI::FromPointer(Vector2 pointer) const {
    return Vector2(transform.Position().x, transform.Position().y) - pointer;
}

void SteerWheelControlUI::OnPointerDown(Pointer& pointer) {
    SteerTouch = pointer.id;
    PrevTouchPos = FromPointer(pointer.position);
}

void SteerWheelControlUI::OnPointerUp(Pointer&) { SteerTouch = nobody; }

void SteerWheelControlUI::Update() {
    const float drift = Assist.Angle() / 90;
    if (WheelIsPressed()) {
        const Vector2 now = FromPointer(Canvases().FindPointer(SteerTouch)->position);
        CurrentSteerAngle = std::clamp(CurrentSteerAngle + Vector2::SignedAngle(PrevTouchPos, now), -MaxSteerWheelAngle,
                                       MaxSteerWheelAngle);
        PrevTouchPos = now;
    } else {
        SteerTouch = nobody;
        CurrentSteerAngle =
            Math::MoveTowards(CurrentSteerAngle, drift * MaxSteerWheelAngle, SteerWheelToDefaultSpeed * Time().Delta());
    }
    transform.SetLocalEulerAngles({0, 0, CurrentSteerAngle});
    const float steering = std::clamp(drift - CurrentSteerAngle / MaxSteerWheelAngle, -1.0f, 1.0f);
    if (steering == HorizontalAxis) return;
    HorizontalAxis = steering;
    Send(steering);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->HorizontalValue = steering;
}

}  // namespace game::Trundor
