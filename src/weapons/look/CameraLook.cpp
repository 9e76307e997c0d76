#include "weapons/look/CameraLook.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/GameModeService.h"

namespace game::Ombrevo::Kestrune {

CharacterBehaviour* CameraLook::PlayerCharacter() {
    if (!playerCharacter) playerCharacter = CharacterOf(*this);
    return playerCharacter.Get();
}

void CameraLook::Start() {
    if (!PlayerCharacter()) return;
    rotationCharacter = playerCharacter->transform.Rotation();
    rotationCamera = transform.LocalRotation();
}

void CameraLook::SetRotation(Quaternion camera, Quaternion body) {
    rotationCamera = camera;
    rotationCharacter = body;
    if (PlayerCharacter()) playerCharacter->transform.SetRotation(body);
}

// Keeps the pitch within the limits and leaves the other axes alone.
Quaternion CameraLook::Clamp(Quaternion rotation) const {
    const float w = std::abs(rotation.w) < 1e-6f ? 1e-6f : rotation.w;
    const float pitch = 2 * RadiansToDegrees * std::atan(rotation.x / w);
    const float half = Math::Clamp(pitch, yClamp.x, yClamp.y) / 2 * DegreesToRadians;
    return Quaternion(std::tan(half), rotation.y / w, rotation.z / w, 1).Normalized();
}

void CameraLook::LateUpdate() {
    if (!PlayerCharacter()) return;
    const Vector2 input = playerCharacter->IsCursorLocked() ? playerCharacter->GetInputLook() : Vector2::Zero;
    const Quaternion yaw = Quaternion::Euler({0, input.x * sensitivity.x, 0});
    const Quaternion pitch = Quaternion::Euler({-input.y * sensitivity.y, 0, 0});
    rotationCamera = Clamp(rotationCamera * pitch);
    rotationCharacter = (rotationCharacter * yaw).Normalized();
    Transform& body = playerCharacter->transform;
    if (smooth) {
        const float part = Time().RealDelta() * interpolationSpeed;
        transform.SetLocalRotation(Clamp(Quaternion::Slerp(transform.LocalRotation(), rotationCamera, part)));
        body.SetRotation(Quaternion::Slerp(body.Rotation(), rotationCharacter, part));
    } else {
        transform.SetLocalRotation(Clamp(transform.LocalRotation() * pitch));
        body.SetRotation((body.Rotation() * yaw).Normalized());
    }
}

}  // namespace game::Ombrevo::Kestrune
