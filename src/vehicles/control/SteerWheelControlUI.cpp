#include "vehicles/control/SteerWheelControlUI.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasSystem.h"
#include "vehicles/TanksControlls.h"

namespace game::Trundor {

Vector2 SteerWheelControlUI::FromPointer(Vector2 pointer) const {
    return Vector2(transform.Position().x, transform.Position().y) - pointer;
}

void SteerWheelControlUI::OnPointerDown(Pointer& pointer) { fingers[pointer.id] = FromPointer(pointer.position); }

void SteerWheelControlUI::OnPointerUp(Pointer& pointer) { fingers.erase(pointer.id); }

void SteerWheelControlUI::Update() {
    const float drift = Assist.Angle() / 90;
    if (fingers.empty())
        CurrentSteerAngle =
            Math::MoveTowards(CurrentSteerAngle, drift * MaxSteerWheelAngle, SteerWheelToDefaultSpeed * Time().Delta());
    for (auto& [id, before] : fingers) {
        const Pointer* pointer = Canvases().FindPointer(id);
        if (!pointer) continue;  // lifted in this frame
        const Vector2 now = FromPointer(pointer->position);
        CurrentSteerAngle =
            std::clamp(CurrentSteerAngle + Vector2::SignedAngle(before, now), -MaxSteerWheelAngle, MaxSteerWheelAngle);
        before = now;
    }
    transform.SetLocalEulerAngles({0, 0, CurrentSteerAngle});
    Steer(std::clamp(drift - CurrentSteerAngle / MaxSteerWheelAngle, -1.0f, 1.0f));
}

// The player may get out with the wheel still turned.
void SteerWheelControlUI::OnDisable() {
    fingers.clear();
    CurrentSteerAngle = 0;
    Steer(0);
}

void SteerWheelControlUI::Steer(float steering) {
    if (steering == HorizontalAxis) return;
    HorizontalAxis = steering;
    Send(steering);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->HorizontalValue = steering;
}

}  // namespace game::Trundor
