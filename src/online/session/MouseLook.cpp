#include "online/session/MouseLook.h"

#include <cmath>
#include <numeric>

#include "core/GlobalSettings.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_GameInput.h"
#include "online/session/bl_MathUtility.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "scene/CameraFieldOfView.h"

namespace game::TarnwickOnline {

float MouseLook::Smoothing::Add(float input, int frames) {
    window.push_back(input);
    if (int(window.size()) >= frames) window.pop_front();
    if (window.empty()) return last = input;
    return last = (last + std::accumulate(window.begin(), window.end(), 0.0f)) / float(window.size());
}

void MouseLook::Init(Transform& characterBody, Transform& camera) {
    m_CharacterBody = characterBody;
    m_CameraTransform = camera;
    view = Ref<CameraFieldOfView>(camera.GetComponentInChildren<CameraFieldOfView>(true));
    yaw = appliedYaw = characterBody.LocalRotation().EulerAngles().y;
    pitch = bl_MathUtility::WrapAngle(camera.LocalRotation().EulerAngles().x);
}

void MouseLook::FetchSettings() {
    auto& settings = bl_RuntimeSettingsProfile::Current();
    InvertHorizontal = settings.Get<bool>("MouseH Invert");
    InvertVertical = settings.Get<bool>("MouseV Invert");
}

void MouseLook::UpdateLook() { Move(bl_GameInput::MouseX(), bl_GameInput::MouseY()); }

void MouseLook::Move(float inputX, float inputY) {
    if (!m_CharacterBody || !m_CameraTransform) return;
    FollowOthers();
    const float sensitivity = GlobalSettings::LookSensitivity() * (view ? view->LookSpeed() : 1);
    const float right = inputX * (InvertHorizontal ? -sensitivity : sensitivity);
    const float up = inputY * (InvertVertical ? -sensitivity : sensitivity);
    const float turn = useSmoothing ? smoothX.Add(right, framesOfSmoothing) : right;
    (onlyCameraTransform ? cameraYaw : yaw) += turn;
    pitch -= useSmoothing ? smoothY.Add(up, framesOfSmoothing) : up;
    ClampPitch();
    if (clampsHorizontally)
        yaw = bl_MathUtility::Clamp360Angle(Math::Repeat(yaw, 360), horizontalLimits.x, horizontalLimits.y);
    Apply();
}

void MouseLook::FollowOthers() {
    const float turned = bl_MathUtility::WrapAngle(m_CharacterBody->LocalRotation().EulerAngles().y - appliedYaw);
    constexpr float rounding = 0.01f;
    if (std::abs(turned) < rounding) return;
    yaw += turned;
    appliedYaw += turned;
}

void MouseLook::ClampPitch() { pitch = Math::Clamp(pitch, VerticalLimits.x, VerticalLimits.y); }

void MouseLook::Apply() {
    if (!onlyCameraTransform) {
        m_CharacterBody->SetLocalRotation(Quaternion::Euler(0, yaw, 0));
        appliedYaw = yaw;
    }
    m_CameraTransform->SetLocalRotation(Quaternion::Euler(pitch, cameraYaw, 0) *
                                        Quaternion::Euler(verticalOffset, 0, tiltValue));
}

void MouseLook::Update() { tiltValue += (tiltTarget - tiltValue) * Math::Clamp01(4 * Time().Delta()); }

void MouseLook::LookAlong(Quaternion view, bool extrapolate) {
    if (!m_CharacterBody || !m_CameraTransform) return;
    const Transform* vehicle = m_CharacterBody->Parent();
    yaw = view.EulerAngles().y - (vehicle ? vehicle->Rotation().EulerAngles().y : 0);
    pitch = bl_MathUtility::WrapAngle(view.EulerAngles().x);
    cameraYaw = 0;
    appliedYaw = m_CharacterBody->LocalRotation().EulerAngles().y;
    ClampPitch();
    if (extrapolate) Apply();
}

void MouseLook::CombineVerticalOffset() {
    pitch += std::exchange(verticalOffset, 0.0f);
    ClampPitch();
}

void MouseLook::ClampHorizontalRotation(float min, float max) {
    horizontalLimits = {min, max};
    clampsHorizontally = true;
}

void MouseLook::PortBodyOrientationToCamera() {
    onlyCameraTransform = false;
    yaw += std::exchange(cameraYaw, 0.0f);
    if (m_CharacterBody && m_CameraTransform) Apply();
}

}  // namespace game::TarnwickOnline
