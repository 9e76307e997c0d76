#include "online/session/bl_WeaponSway.h"

#include <algorithm>

#include "core/UsualFrame.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GameInput.h"

namespace game::TarnwickOnline {

void bl_WeaponSway::Wake() {
    restPosition = transform.LocalPosition();
    restRotation = transform.LocalRotation();
    restAngles = transform.LocalEulerAngles();
    bl_EventHandler::onLocalAimChanged->Add(*this, &bl_WeaponSway::OnAim);
    bl_EventHandler::onChangeWeapon->Add(*this, &bl_WeaponSway::OnChangeWeapon);
    bl_EventHandler::onPlayerLand->Add(*this, &bl_WeaponSway::OnSmallImpact);
}

void bl_WeaponSway::OnSmallImpact(float amount) {
    const float strength = Math::Clamp01(amount / 3.3f);
    dip = {strength * DownAmount, Random().Range(-strength * SliderAmount, strength * SliderAmount), 0};
    dipPart = 0;
}

void bl_WeaponSway::Update() {
    const float time = Time().SmoothDelta();
    const float turned = time > 0 ? UsualFrame / time : 0;  // converts the mouse movement to that of a usual frame
    const float reach = turned * UsualFrame * delayAmplitude * amplitudeMultiplier;
    const float x = std::clamp(-bl_GameInput::MouseX() * reach, -maxAmount, maxAmount);
    const float y = std::clamp(-bl_GameInput::MouseY() * reach, -maxAmount, maxAmount);
    const float push = pushAmplutide * (isAiming ? 0.1f : 1) * amplitudeMultiplier;
    const Vector3 target = restPosition + Vector3(x, y, -bl_GameInput::Vertical() * push);
    transform.SetLocalPosition(Vector3::Lerp(transform.LocalPosition(), target, time * Smoothness));

    const float roll = -bl_GameInput::Horizontal() * sideAngleAmplitude * amplitudeMultiplier;
    restRotation =
        Quaternion::Slerp(Quaternion::Euler(restAngles.x, restAngles.y, roll), Quaternion::Identity, time * Smoothness);
    dipPart = std::min(dipPart + Time().Delta() / m_time, 1.0f);
    const Quaternion lag = Quaternion::Euler(y * 100, -x * 100, 0),
                     landing = Quaternion::Euler(dip * (1 - downCurve(dipPart)));
    transform.SetLocalRotation(
        Quaternion::Slerp(transform.LocalRotation(), restRotation * lag * landing, time * m_ReturnSpeed));
}

}  // namespace game::TarnwickOnline
