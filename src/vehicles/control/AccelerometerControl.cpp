#include "vehicles/control/AccelerometerControl.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"

namespace game::Trundor {

void AccelerometerControl::Update() {
    const float tilt = Input().Acceleration().x * 90;
    float steer = 0;
    if (std::abs(tilt) > DeadZone)
        steer = std::clamp((tilt - std::copysign(DeadZone, tilt)) / MaxAngle, -1.0f, 1.0f) * 90;
    if (const Car* car = Assist.SteeredCar(); car && !car->InHandBrake()) steer += Assist.Angle();
    const float wanted = std::clamp(steer / 90, -1.0f, 1.0f);
    if (wanted == HorizontalAxis) return;
    HorizontalAxis = Math::Lerp(HorizontalAxis, wanted, Time().Delta() * AccelerometerLerpSpeed);
    Send(HorizontalAxis);
}

}  // namespace game::Trundor
