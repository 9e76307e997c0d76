#include "online/session/MouseLook.h"

#include "core/GlobalSettings.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_GameInput.h"

namespace game::TarnwickOnline {

void MouseLook::Init(Transform& characterBody, Transform& camera) {
    m_CharacterBody = characterBody;
    m_CameraTransform = camera;
    LookAt(characterBody, true);
}

void MouseLook::UpdateLook() {
    const float sensitivity = GlobalSettings::LookSensitivity();
    yaw += bl_GameInput::MouseX() * sensitivity;
    pitch = Math::Clamp(pitch - bl_GameInput::MouseY() * sensitivity, VerticalLimits.x, VerticalLimits.y);
    if (!onlyCameraTransform) m_CharacterBody->SetLocalRotation(Quaternion::Euler(0, yaw, 0));
    m_CameraTransform->SetLocalRotation(Quaternion::Euler(pitch, 0, 0));
}

void MouseLook::LookAt(const Transform& reference, bool extrapolate) {
    const Vector3 view = reference.Rotation().EulerAngles();
    yaw = view.y;
    pitch = view.x > 180 ? view.x - 360 : view.x;
    if (!extrapolate) return;
    m_CharacterBody->SetRotation(Quaternion::Euler(0, yaw, 0));
    m_CameraTransform->SetLocalRotation(Quaternion::Euler(pitch, 0, 0));
}

float MouseLook::VerticalAngle() const { return pitch; }

}  // namespace game::TarnwickOnline
