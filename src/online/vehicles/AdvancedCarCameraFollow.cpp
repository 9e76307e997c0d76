#include "online/vehicles/AdvancedCarCameraFollow.h"

#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game::TarnwickOnline {

void AdvancedCarCameraFollow::OnEnable() {
    isRotating = false;
    currentX = currentY = 0;
}

void AdvancedCarCameraFollow::SpringBack() {
    const float part = returnSpeed * Time().Delta();
    currentX = Math::Lerp(currentX, 0, part);
    currentY = Math::Lerp(currentY, 0, part);
}

void AdvancedCarCameraFollow::Update() {
    if (InputPressed) {
        isRotating = true;
        const float degrees = rotationSpeed * UsualFrame;
        currentX += InputX * degrees;
        currentY = Math::Clamp(currentY - InputY * degrees, minYAngle, maxYAngle);
    } else if (_canReturn) {
        isRotating = false;
        SpringBack();
    }
}

void AdvancedCarCameraFollow::LateUpdate() {
    if (!target) return;
    const Vector3 place =
        target->Position() + target->TransformDirection(Quaternion::Euler({currentY, currentX, 0}) * offset);
    transform.SetPosition(Vector3::SmoothDamp(transform.Position(), place, velocity, smoothTime, Time().Delta()));
    transform.LookAt(target->Position() + target->Forward());
    if (!isRotating) SpringBack();
}

}  // namespace game::TarnwickOnline
